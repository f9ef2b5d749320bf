#include "game/defence/wall_fight.h"

#include "game/march/battle_report.h"
#include "game/march/reports.h"

namespace {

/// Every second frame, and the last one.
void halve(Replay& replay) {
    const std::vector<BattleFrame> all = std::exchange(replay.frames, {});
    for (std::size_t i = 0; i < all.size(); ++i)
        if (i % 2 == 0 || i + 1 == all.size()) replay.frames.push_back(all[i]);
    for (BattleEvent& event : replay.events) event.second /= 2;
}

bool is_held_defence(const Report& report, double now) {
    return report.kind == ReportKind::defense && rules::report_held(report, now);
}

/// What the raiders have taken is still there, while the player goes on earning and spending.
void give_back_loot(const GameState& state, Resources& shown) {
    Resources before = state.resources;
    bool has_report = false;
    for (const Report& report : state.reports) {
        if (!is_held_defence(report, state.sys_time())) continue;
        has_report = true;
        for (const auto& [res, amount] : report.loot) before[res] += amount;
    }
    if (has_report) shown = std::move(before);
}

/// The second of a fight that is shown now. Answers whether anybody of the player's still stands.
bool add_soldiers(const std::vector<BattleFrame>& frames, double second, WallSoldiers& soldiers) {
    if (second < 0 || second >= static_cast<double>(frames.size())) return false;
    const auto left =
        math::to_int<std::int64_t>(math::round(frames[static_cast<std::size_t>(second)].troops_a));
    if (left <= 0) return false;
    soldiers.now += left;
    soldiers.before += math::to_int<std::int64_t>(math::round(frames.front().troops_a));
    return true;
}

}  // namespace

WallSoldiers rules::wall_soldiers(const GameState& state, std::span<const FightView> fights, double shown) {
    WallSoldiers soldiers;
    const double now = state.sys_time();
    if (!state.is_offline()) {
        for (const FightView& fight : fights)
            if (fight.wall && fight.uid == state.uid) add_soldiers(fight.frames, now - fight.start, soldiers);
        if (soldiers.now > 0)
            soldiers.wounded = math::to_int<std::int64_t>(std::max(0.0, army_size(state.wounded) - shown));
        return soldiers;
    }
    for (const Report& report : state.reports)
        if (is_held_defence(report, now) && report.battle &&
            add_soldiers(report.battle->replay.frames, now - static_cast<double>(report.time), soldiers))
            for (const TroopRow& row : report.battle->troops_me) soldiers.wounded += row.wounded;
    return soldiers;
}

void rules::wall_hold(Report& report, std::int64_t t) {
    constexpr std::size_t LONGEST = 40;
    constexpr std::int64_t LOOK = 2;
    if (!report.battle || report.battle->replay.empty()) return;
    Replay& replay = report.battle->replay;
    while (replay.frames.size() > LONGEST) halve(replay);
    report.hold_until = t + static_cast<std::int64_t>(replay.frames.size()) + LOOK;
}

double rules::wall_end_of(std::span<const FightView> fights, Id uid, double at) {
    double last = 0;
    for (const FightView& fight : fights) {
        const double end = fight.start + static_cast<double>(fight.frames.size()) + 2;
        if (fight.wall && fight.uid == uid && end > at) last = std::max(last, end);
    }
    return last;
}

double rules::wall_hold_end(const GameState& state, std::span<const FightView> fights) {
    const double now = state.sys_time();
    double end = fights.empty() ? 0 : wall_end_of(fights, state.uid, now);
    for (const Report& report : state.reports)
        if (is_held_defence(report, now)) end = std::max(end, static_cast<double>(report.hold_until));
    return end;
}

bool rules::wall_fight_now(const GameState& state) { return wall_hold_end(state) > 0; }

const HudView& ShownCity::look(const GameState& state, std::span<const FightView> fights) {
    constexpr std::int64_t BEFORE = 1, AFTER = 4, FORGET = 60;
    const auto now = static_cast<std::int64_t>(state.sys_time());
    bool held = rules::wall_hold_end(state, fights) > 0;
    if (state.mode == GameState::Mode::predicting) {
        // The kingdom's word on a raid comes some time after the raid.
        for (const IncomingRaid& raid : state.incoming)
            if (raid.arrive > now - 2 && std::ranges::count(arrivals_, raid.arrive) == 0)
                arrivals_.push_back(raid.arrive);
        std::erase_if(arrivals_, [=](std::int64_t arrival) { return arrival < now - FORGET; });
        held = held || std::ranges::any_of(arrivals_, [=](std::int64_t arrival) {
                   return arrival - BEFORE <= now && now < arrival + AFTER;
               });
    }
    if (!held || !is_known_) {
        view_ = {.resources = state.resources,
                 .shield_until = state.shield_until,
                 .wall = state.wall_s,
                 .wounded = army_size(state.wounded)};
        is_known_ = true;
    }
    view_.held = held;
    // On a kingdom's client the report may be a mere header, which doesn't know the loot.
    if (held && state.is_offline()) give_back_loot(state, view_.resources);
    return view_;
}
