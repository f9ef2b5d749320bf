#include "game/march/reports.h"

#include "base/format.h"
#include "base/text.h"
#include "content/troops.h"
#include "game/heroes/heroes.h"

namespace {

/// The soldiers of one kind before and after a battle.
struct Count {
    double before = 0, after = 0;
};
using Counts = OrderedMap<Troop, Count>;

template <class IsCounted>
Counts count(const std::vector<BattleGroup>& groups, IsCounted is_counted) {
    Counts counts;
    for (const BattleGroup& group : groups) {
        if (!group.key || !is_counted(group)) continue;
        Count& count = counts[*group.key];
        count.before += math::round(group.initial);
        count.after += math::round(group.count);
    }
    return counts;
}

/// `wounded` are those who live; all others of the losses died.
std::vector<TroopRow> troop_rows(const Counts& counts, const Army& wounded, const Army& light) {
    std::vector<TroopRow> rows;
    for (const auto& [troop, count] : counts) {
        const double lost = std::max(0.0, count.before - count.after - light.get(troop));
        const double hurt = math::clamp(math::round(wounded.get(troop)), 0, lost);
        rows.push_back({.key = troop,
                        .initial = math::to_int(count.before),
                        .wounded = math::to_int(hurt),
                        .dead = math::to_int(lost - hurt),
                        .left = math::to_int(count.after)});
    }
    return rows;
}

std::vector<CommanderRow> commanders(const SideStats& side) {
    std::vector<CommanderRow> rows;
    for (const HeroStats& hero : side.heroes) rows.push_back({hero});
    return rows;
}

/// The turning point was told to side "a".
std::string told_to_other_side(std::string text) {
    const auto exchange = [&text](std::string_view one, std::string_view other) {
        std::string told;
        for (std::size_t at = 0; at < text.size();) {
            const std::string_view rest = std::string_view(text).substr(at);
            if (rest.starts_with(one)) {
                told += other;
                at += one.size();
            } else if (rest.starts_with(other)) {
                told += one;
                at += other.size();
            } else {
                told += text[at++];
            }
        }
        text = std::move(told);
    };
    exchange("к вам", "к врагу");
    exchange("ваши ", "вражеские ");
    return text;
}

Army without(const Army& army, const Army& others) {
    Army left;
    for (const auto& [troop, n] : army)
        if (const double rest = n - others.get(troop); rest > 0) left[troop] = rest;
    return left;
}

/// Counts for the ruler's card who fell between players. A heavily wounded enemy is beaten, too.
void count_fallen(PlayerStats& stats, const Report& report) {
    const bool is_between_players = report.kind == ReportKind::player || report.kind == ReportKind::field ||
                                    report.kind == ReportKind::reinforce ||
                                    (report.battle && report.battle->enemy.kind == ObjectKind::player);
    if (!is_between_players) return;
    if (const double dead = army_size(report.dead_rule) + army_size(report.dead_no_bed); dead > 0)
        stats[Counter::dead] += dead;
    if (!report.battle) return;
    for (const TroopRow& row : report.battle->troops_enemy) {
        const int beaten = row.wounded + row.dead;
        if (beaten == 0) continue;
        stats[Counter::killed] += beaten;
        stats[Counter::kp] += beaten * data().troops.tiers.at(row.key.tier).power;
        stats.kill[Id(std::to_string(row.key.tier))] += beaten;
    }
}

void release(GameState& state, std::size_t place, std::int64_t) {
    const Report report = state.reports[place];  // still says that its fight was shown
    state.reports[place].hold_until = 0;
    state.report_added(report);
}

}  // namespace

void rules::add_report(GameState& state, Report report) {
    if (state.world->has_told(report)) return;
    report.id = Id("r" + std::to_string(state.next_id++));
    // Of what an order ends here the kingdom tells: there it may have ended by itself before, or go on.
    if (state.call.link) return;
    report.read = false;
    note_new_level(state, report);
    count_fallen(state.stats, report);
    state.reports.insert(state.reports.begin(), report);
    forget_oldest(state.reports, report.side);
    ++state.reports_v;
    state.touch();

    state.world->report_new(state, report);
    const bool at_wall = report.hold_until != 0 && report.battle;
    if (report.battle && !report.battle->replay.empty() && report.kind != ReportKind::field &&
        (report.side == ReportSide::attack || at_wall))
        state.world->seen_fight(state, report);
    if (!report_held(report, state.sys_time()))
        state.report_added(report);
    else if (at_wall && report_held(report, state.clock.now()))  // after a pause it may be over already
        state.wall_fight(report);
}

void rules::forget_oldest(std::vector<Report>& reports, ReportSide newest) {
    constexpr std::ptrdiff_t FEW = 10;
    if (reports.size() <= MOST_REPORTS) return;
    const bool is_others_deed =
        newest == ReportSide::defense || newest == ReportSide::scouted || newest == ReportSide::market;
    auto oldest = reports.rbegin();
    if (is_others_deed && std::ranges::count(reports, newest, &Report::side) > FEW)
        oldest = std::ranges::find(reports.rbegin(), reports.rend(), newest, &Report::side);
    reports.erase(std::prev(oldest.base()));
}

void rules::note_new_level(const GameState& state, Report& report) {
    if (!report.battle) return;
    for (CommanderRow& row : report.battle->commanders_me) {
        if (row.id != report.hero || row.second) continue;
        const HeroRecord* const hero = state.heroes.find(row.id);
        if (hero && hero->level > row.level) row.level_to = hero->level;
        return;
    }
}

BattleReport rules::battle_report(const Report& report, const BattleResult& result,
                                  const ReportedSide& view) {
    const SideKey foe = other(view.side);
    BattleReport battle{
        .seconds = result.seconds, .why = result.why, .my_race = view.race, .enemy = view.enemy};
    const auto is_own = [&](const BattleGroup& group) {
        return !group.owner && (!view.is_own || view.is_own(group));
    };
    battle.troops_me = troop_rows(count(result.groups(view.side), is_own),
                                  without(report.wounded, report.dead_no_bed), report.light);
    battle.troops_enemy = troop_rows(count(result.groups(foe), [](const BattleGroup&) { return true; }),
                                     view.enemy_wounded, view.enemy_light);
    for (TroopRow& row : battle.troops_enemy) row.light = math::to_int(view.enemy_light.get(row.key));
    if (!result.stats) return battle;

    const SideStats& own = (*result.stats)[place_of(view.side)];
    const SideStats& enemy = (*result.stats)[place_of(foe)];
    battle.key_moment = view.side == SideKey::a ? result.key_moment : told_to_other_side(result.key_moment);
    battle.commanders_me = commanders(own);
    battle.commanders_enemy = commanders(enemy);
    battle.dealt = own.dealt;
    battle.taken = own.taken;
    battle.healed = own.healed;
    battle.skills_me = own.skills;
    battle.skills_enemy = enemy.skills;
    battle.counters_me = own.counters;
    battle.counters_enemy = enemy.counters;
    battle.units = result.units;
    if (view.side == SideKey::b)
        for (BriefUnit& unit : battle.units) unit.side = other(unit.side);
    battle.replay = replay_of(result, view.side);
    return battle;
}

LossSums rules::loss_sums(const Report& report) {
    LossSums sums{.light = math::to_int(army_size(report.light)),
                  .back = math::to_int(army_size(report.back_city))};
    if (!report.battle) return sums;
    int wounded = 0;
    for (const TroopRow& row : report.battle->troops_me) {
        wounded += row.wounded;
        sums.dead += row.dead;
    }
    if (report.kind == ReportKind::field && !report.lost.empty())
        wounded = std::max(0, math::to_int(army_size(report.lost)) - sums.dead);
    sums.hospital = std::max(0, wounded - sums.back);
    return sums;
}

int rules::enemy_loss(const BattleReport& battle) {
    int lost = 0;
    for (const TroopRow& row : battle.troops_enemy) lost += row.wounded + row.dead + row.light;
    return lost;
}

std::string rules::loss_text(const LossSums& sums, Race race, int enemy_loss) {
    const std::string bed = data().race_words("в госпиталь", race);
    std::vector<std::string> parts;
    if (sums.dead > 0) parts.push_back("погибли " + text::fmt(sums.dead));
    if (sums.heavy() > 0) {
        std::string where = " — " + bed;
        if (sums.back > 0)
            where = sums.hospital > 0 ? text::filled(": %s %s, в город %s", bed, text::fmt(sums.hospital),
                                                     text::fmt(sums.back))
                                      : " — в город";
        parts.push_back("тяжело ранены " + text::fmt(sums.heavy()) + where);
    }
    std::string text = sums.total() > 0 ? "потери −" + text::fmt(sums.total()) : "потерь нет";
    if (!parts.empty()) text += " (" + text::join(parts, ", ") + ")";
    if (sums.light > 0) text += text::filled(" · легко ранены %s — в строю", text::fmt(sums.light));
    if (enemy_loss > 0) text += " · враг −" + text::fmt(enemy_loss);
    return text;
}

const Report* rules::watched_fight(const GameState& state, const March& march) {
    if (march.phase != MarchPhase::back) return nullptr;
    const auto found = std::ranges::find_if(state.reports, [&](const Report& report) {
        return report.battle && report.battle->live && report.battle->march == march.id &&
               state.now() - report.time < std::ssize(report.battle->replay.frames);
    });
    return found == state.reports.end() ? nullptr : &*found;
}

const BattleFrame* rules::watched_second(const GameState& state, const March& march) {
    const Report* const fight = watched_fight(state, march);
    if (!fight) return nullptr;
    const std::int64_t second = std::max<std::int64_t>(0, state.now() - fight->time);
    return &fight->battle->replay.frames[static_cast<std::size_t>(second)];
}

void rules::offer_held_reports(const GameState& state, NextEvent& next) {
    // A kingdom's server releases them itself.
    if (!state.is_offline()) return;
    for (std::size_t i = 0; i < state.reports.size(); ++i)
        if (state.reports[i].hold_until > 0) next.offer(state.reports[i].hold_until, release, i);
}
