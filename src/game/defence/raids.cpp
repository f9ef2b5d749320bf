#include "game/defence/raids.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/troops.h"
#include "content/world.h"
#include "game/city/buildings.h"
#include "game/defence/defend.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/targets.h"
#include "game/untold.h"
#include "kingdom/kingdom.h"
#include "nav/fight_spot.h"

namespace {

constexpr std::int64_t HOUR = 3600;
constexpr double MINUTE = 60;
constexpr std::size_t MOST_POINTS = 32;

/// From the ring around the raiders' city to that around the player's.
std::vector<Vec2> raid_path(GameState& state, Vec2 city, const Army& army) {
    std::vector<Vec2> path = rules::march_route(state, city, state.home_pos(), army).points;
    std::ranges::reverse(path);
    path = fight_spot::edge_path(std::move(path), ObjectKind::ai);
    std::ranges::reverse(path);
    return fight_spot::edge_path(std::move(path), ObjectKind::player);
}

void arrive(GameState& state, std::size_t place, std::int64_t t) {
    const IncomingRaid raid = state.incoming[place];
    state.incoming.erase(state.incoming.begin() + static_cast<std::ptrdiff_t>(place));
    rules::defend(state, raid, t);
}

void take_revenge(GameState& state, std::size_t place, std::int64_t t) {
    const AiCityId city = (state.ai.begin() + static_cast<std::ptrdiff_t>(place))->first;
    state.ai[city].revenge_at = 0;
    rules::launch_ai_attack(state, city, t, "Ответный удар");
}

void raid(GameState& state, std::size_t place, std::int64_t t) {
    const AiCityId city = (state.ai.begin() + static_cast<std::ptrdiff_t>(place))->first;
    state.ai[city].next_raid = t + math::to_int<std::int64_t>(data().game.ai.raider_period_h * HOUR);
    if (rules::building_level(state, rules::TOWN_HALL) < data().game.ai.raider_start_town_hall) return;
    if (t >= state.shield_until) rules::launch_ai_attack(state, city, t, "Набег");
}

/// The point that changes the way least when it is left out.
std::size_t least_needed(const std::vector<Vec2>& path, const Water& water) {
    std::size_t best = 1;
    std::pair least{true, std::numeric_limits<double>::max()};
    for (std::size_t i = 1; i + 1 < path.size(); ++i) {
        const Vec2 before = path[i - 1], after = path[i + 1];
        const bool crosses =
            water.crosses(before, path[i]) || water.crosses(path[i], after) || water.crosses(before, after);
        const std::pair cost{crosses, geometry::segment_distance(path[i], before, after)};
        if (cost >= least) continue;
        least = cost;
        best = i;
    }
    return best;
}

}  // namespace

void rules::launch_ai_attack(GameState& state, AiCityId id, std::int64_t t, std::string why) {
    const AiCityState* const known = state.ai.find(id);
    const AiCity* const city = data().ai_city(id);
    const MapObject* const object = known ? state.kingdom->objects.find(known->obj) : nullptr;
    if (!object || !city) return;
    Army army;
    for (const auto& [troop, n] : ai_garrison(state, id))
        army[troop] = math::round(n * data().game.ai.attack_share);

    const Vec2 from = object->at();
    std::vector<Vec2> path =
        cap_path(raid_path(state, from, army), MOST_POINTS, state.kingdom->terrain().water());
    for (Vec2& p : path) p = (p * 100).rounded() / 100;
    const std::vector<double>& warning = data().game.ai.warning_min;
    const double least = warning.empty() ? 0 : std::trunc(warning.front() * MINUTE);
    const double walk = math::round(path_cost(path, territory_of(state)) / ai_speed(army) * MINUTE);
    state.incoming.push_back({.id = Id("i" + std::to_string(state.next_id++)),
                              .ai = id,
                              .army = std::move(army),
                              .start = t,
                              .arrive = t + math::to_int<std::int64_t>(std::max(least, walk)),
                              .from = from,
                              .why = why,
                              .path = std::move(path)});
    state.touch();
    state.toast(text::filled(Toast::RAID, why, city->name));
}

void rules::offer_raids(const GameState& state, NextEvent& next) {
    for (std::size_t i = 0; i < state.incoming.size(); ++i)
        // Whom an order leads away before may still stand on the wall in the kingdom.
        if (!is_untold(state, state.incoming[i].arrive)) next.offer(state.incoming[i].arrive, arrive, i);
    std::size_t place = 0;
    for (const auto& [id, city] : state.ai) {
        if (city.revenge_at > 0) next.offer(city.revenge_at, take_revenge, place);
        if (city.next_raid > 0) next.offer(city.next_raid, raid, place);
        ++place;
    }
}

double rules::ai_speed(const Army& army) {
    double speed = std::numeric_limits<double>::max();
    for (const auto& [troop, n] : army)
        if (n >= 1) speed = std::min(speed, static_cast<double>(data().troops.units[troop.type].speed));
    if (speed == std::numeric_limits<double>::max()) speed = data().game.scout_speed;
    return speed * data().game.tiles_per_min_per_speed;
}

std::vector<Vec2> rules::cap_path(std::vector<Vec2> path, std::size_t most, const Water& water) {
    while (path.size() > std::max<std::size_t>(2, most))
        path.erase(path.begin() + static_cast<std::ptrdiff_t>(least_needed(path, water)));
    return path;
}

double rules::incoming_k(const IncomingRaid& raid, double at) {
    const auto whole = static_cast<double>(std::max<std::int64_t>(1, raid.arrive - raid.start));
    return math::clamp((at - static_cast<double>(raid.start)) / whole, 0, 1);
}

std::vector<Vec2> rules::incoming_path_left(const GameState& state, const IncomingRaid& raid, double at) {
    const std::vector<Vec2> path =
        raid.path.size() > 1 ? raid.path : std::vector{raid.from, incoming_edge(state, raid)};
    const double done = geometry::length(path) * incoming_k(raid, at);
    std::vector<Vec2> left{geometry::point_along(path, done)};
    double length = 0;
    for (std::size_t i = 1; i < path.size(); ++i) {
        length += path[i].distance(path[i - 1]);
        if (length > done) left.push_back(path[i]);
    }
    return left;
}

Vec2 rules::incoming_edge(const GameState& state, const IncomingRaid& raid) {
    if (!raid.path.empty()) return raid.path.back();
    return fight_spot::edge_path({raid.from, state.home_pos()}, ObjectKind::player).back();
}
