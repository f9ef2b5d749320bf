#include "game/defence/wall.h"

#include "base/format.h"
#include "content/buildings.h"
#include "content/game.h"
#include "content/troops.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/defence/wall_fight.h"

namespace {

constexpr double MINUTE = 60;
const BuildingId WATCHTOWER{"watchtower"};

const WallRules& cfg() { return data().game.wall; }

/// The second at which a damaged wall is whole again.
std::int64_t whole_at(const GameState& state) {
    const WallState& wall = state.wall_s;
    const double max = rules::wall_max(state);
    const auto rest_from = static_cast<double>(std::max(wall.burns_until, wall.at));
    const double missing = max - rules::wall_at(wall, max, rest_from);
    const double seconds = missing / (max * cfg().regen_share) * MINUTE;
    return math::to_int<std::int64_t>(
        math::round_up(rest_from + (missing > 0 ? cfg().regen_after_s + seconds : 0)));
}

void fall(GameState& state, std::size_t, std::int64_t t) {
    state.world->relocate_city(state, t);
    const std::optional<std::int64_t> end = rules::wall_falls_at(state);
    if (!end || *end > t) return;  // the city has moved, to a new wall
    state.wall_s = {.durability = 0, .at = t, .burns_until = t};
    if (state.is_offline()) state.toast("Стена разрушена — город отстроит её сам");
}

void become_whole(GameState& state, std::size_t, std::int64_t) { state.wall_s = {}; }

double strength(const std::vector<BattleGroup>& attackers, double bonus) {
    const double siege = data().troops.siege_vs_wall * (1 + bonus);
    double sum = 0;
    for (const BattleGroup& group : attackers)
        if (group.key)
            sum +=
                std::max(0.0, math::round(group.count)) * (group.key->type == TroopType::siege ? siege : 1);
    return sum;
}

}  // namespace

std::string WallHit::line() const {
    return text::filled("Стена −%s (осталось %s из %s), город горит %d мин", text::fmt(hit), text::fmt(left),
                        text::fmt(max), burn_min);
}

double rules::wall_dur(int level) {
    const Building& wall = data().buildings.at(WALL);
    const BuildingLevel* const row = data().building_level(WALL, math::clamp(level, 1, wall.max_level));
    return row ? row->dur : 0;
}

double rules::wall_burn_min(double max) { return std::max(cfg().burn_min_abs, max * cfg().burn_share); }

double rules::wall_max(const GameState& state) {
    return math::round(wall_dur(building_level(state, WALL)) * (1 + race_bonus(state, Bonus::wall_hp)));
}

double rules::wall_at(const WallState& wall, double max, double at) {
    if (wall.empty() || max <= 0) return max;
    const auto from = static_cast<double>(wall.at);
    const auto fire_end = static_cast<double>(wall.burns_until);
    const double burnt = wall_burn_min(max) * std::max(0.0, std::min(at, fire_end) - from) / MINUTE;
    const double rested = std::max(0.0, at - std::max(fire_end, from) - cfg().regen_after_s);
    const double grown = max * cfg().regen_share * rested / MINUTE;
    return math::clamp(std::max(0.0, wall.durability - burnt) + grown, 0, max);
}

double rules::wall_now(const GameState& state) {
    return wall_at(state.wall_s, wall_max(state), static_cast<double>(state.now()));
}

bool rules::wall_burning(const GameState& state, double at) {
    return !state.wall_s.empty() && at < static_cast<double>(state.wall_s.burns_until);
}

WallView rules::wall_view(const WallState& wall, double max, double at) {
    const double left = wall.empty() ? 0 : static_cast<double>(wall.burns_until) - at;
    return {.durability = wall_at(wall, max, at), .max = max, .burns_for = std::max(0.0, left)};
}

WallHit rules::wall_hit(GameState& state, const std::vector<BattleGroup>& attackers, double bonus,
                        std::int64_t t, std::int64_t start, std::optional<Vec2> from) {
    const double max = wall_max(state);
    const double before = wall_at(state.wall_s, max, static_cast<double>(t));
    const double most = std::max(cfg().hit_min, max * cfg().hit_cap);
    const double hit = std::min(math::round(math::clamp(strength(attackers, bonus), cfg().hit_min, most)),
                                math::round(before));
    const std::int64_t fire = std::max(start, t);
    const std::int64_t burning = wall_burning(state, static_cast<double>(t)) ? state.wall_s.burns_until : 0;
    const int left = math::to_int(math::round(before) - hit);
    state.wall_s = {.durability = left,
                    .at = fire,
                    .burns_until = std::max(burning, fire + math::to_int<std::int64_t>(cfg().burn_s))};
    if (from) state.wall_s.hit_from = {math::to_int(from->x), math::to_int(from->y)};
    return {math::to_int(hit), left, math::to_int(max), math::to_int(cfg().burn_s / MINUTE)};
}

void rules::wall_grow(GameState& state, double max_before, std::int64_t t) {
    WallState& wall = state.wall_s;
    if (wall.empty()) return;
    const double now = wall_at(wall, max_before, static_cast<double>(t)) + wall_max(state) - max_before;
    if (t < wall.burns_until) {
        wall.at = t;
    } else {
        // A rest before it grows again keeps its end; growth that has begun goes on.
        const auto rest = math::to_int<std::int64_t>(cfg().regen_after_s);
        wall.at = wall.burns_until = std::max(std::max(wall.burns_until, wall.at) + rest, t) - rest;
    }
    wall.durability = math::to_int(math::round(now));
}

std::optional<std::int64_t> rules::wall_falls_at(const GameState& state) {
    const WallState& wall = state.wall_s;
    if (wall.empty() || wall.burns_until <= wall.at) return std::nullopt;
    const double seconds =
        std::max(0, wall.durability) / rules::wall_burn_min(rules::wall_max(state)) * MINUTE;
    const double end = static_cast<double>(wall.at) + seconds;
    if (end >= static_cast<double>(wall.burns_until)) return std::nullopt;
    return math::to_int<std::int64_t>(math::round_up(end));
}

void rules::offer_wall(const GameState& state, NextEvent& next) {
    if (state.wall_s.empty()) return;
    const std::optional<std::int64_t> end = wall_falls_at(state);
    if (!end)
        next.offer(whole_at(state), become_whole);
    else if (state.mode != GameState::Mode::predicting)
        next.offer(*end, fall);
}

std::string rules::extinguish_block(const GameState& state) {
    if (!wall_burning(state, static_cast<double>(state.now()))) return "Город не горит";
    if (wall_fight_now(state)) return "Идёт бой у стены";
    const int price = cfg().extinguish_gems;
    return state.gems < price ? text::filled("Не хватает самоцветов: нужно %d, есть %d", price, state.gems)
                              : "";
}

ActionResult rules::extinguish(GameState& state) {
    if (std::string why = extinguish_block(state); !why.empty()) return ActionResult::refused(std::move(why));
    const int price = cfg().extinguish_gems;
    const int durability = math::to_int(math::round(wall_now(state)));
    state.gems -= price;
    state.gems_spent += price;
    state.wall_s = {.durability = durability, .at = state.now(), .burns_until = state.now()};
    state.commit();
    return {.text = text::filled("Пожар потушен: −%d самоцветов", price)};
}

double rules::alert_s(const GameState& state) {
    constexpr double WITHOUT_TOWER = 60;
    const BuildingLevel* const tower = data().building_level(WATCHTOWER, building_level(state, WATCHTOWER));
    return tower ? tower->alert_s : WITHOUT_TOWER;
}

int rules::alert_intel(const GameState& state) {
    constexpr std::array BY_LEVEL{0, 1, 1, 2, 2, 3, 3, 4, 4, 4, 4};
    const int level =
        math::clamp(building_level(state, WATCHTOWER), 0, static_cast<int>(BY_LEVEL.size()) - 1);
    return BY_LEVEL[static_cast<std::size_t>(level)];
}
