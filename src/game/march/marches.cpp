#include "game/march/marches.h"

#include "content/game.h"
#include "content/troops.h"
#include "game/city/buildings.h"
#include "game/city/research.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/talents.h"
#include "game/march/position.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "nav/city_edge.h"

namespace {

/// A march that comes from an ally's city first walks from its middle to its border.
std::vector<Vec2> way_out_of(GameState& state, const March& march, const MapObject& host) {
    const std::vector<Id> free{host.id, Id()};
    const Route out =
        rules::exit_edge(state, rules::march_route(state, host.at(), state.home_pos(), march.troops, free),
                         march.troops, free);
    const Vec2 door = out.points.front();
    const bool starts_inside = out.points.size() > 1 && city_edge::in_city_edge(door, host.at(), 0.3);
    const Vec2 outside = starts_inside ? out.points[1] : door;
    std::vector<Vec2> way = rules::home_path(state, outside, march.troops, {}, march.id);
    if (!way.empty() && outside.distance(door) > 0.05) way.insert(way.begin(), door);
    return way;
}

/// Whether a march stands within the border of its own city, where it has no business.
bool stands_at_home(const GameState& state, const March& march) {
    const bool waits = is_rally(march.kind) || !march.rally.empty() || !march.squads.empty();
    return march.phase == MarchPhase::idle && !waits &&
           city_edge::in_city_edge(march.to, state.home_pos(), -0.1);
}

}  // namespace

March* rules::march_by_id(GameState& state, Id id) {
    const auto found = std::ranges::find(state.marches, id, &March::id);
    return found == state.marches.end() ? nullptr : &*found;
}

const March* rules::march_by_id(const GameState& state, Id id) {
    return march_by_id(const_cast<GameState&>(state), id);
}

std::vector<Id> rules::march_ids(const GameState& state) {
    std::vector<Id> ids;
    ids.reserve(state.marches.size());
    for (const March& march : state.marches) ids.push_back(march.id);
    return ids;
}

int rules::march_capacity(const GameState& state, HeroId hero) {
    const GameTable& game = data().game;
    const double soldiers =
        game.march_cap_base + game.march_cap_per_town_hall * building_level(state, TOWN_HALL);
    return math::to_int(math::round_down(soldiers * (1 + talent(state, hero, Bonus::capacity))));
}

int rules::march_slots_by_town_hall(const GameState& state) {
    const int hall = building_level(state, TOWN_HALL);
    return 1 + (hall >= 2) + (hall >= 5) + (hall >= 8);
}

int rules::march_slots(const GameState& state) {
    return std::max(1, std::min(march_slots_by_town_hall(state), static_cast<int>(state.heroes.size())));
}

int rules::armies_out(const GameState& state) {
    return static_cast<int>(std::ranges::count_if(state.marches, [](const March& march) {
        return march.kind != MarchKind::scout && march.kind != MarchKind::cart;
    }));
}

double rules::army_load(const GameState& state, const Army& army, HeroId hero) {
    constexpr double ZUGRA = 1.3;
    double load = 0;
    for (const auto& [troop, count] : army) load += count * data().troops.units[troop.type].load;
    if (hero == "zugra"_id) load *= ZUGRA;
    return load * (1 + research_bonus(state, Bonus::gather) + talent(state, hero, Bonus::load) +
                   card_passive(state, hero, CardKind::load));
}

double rules::cargo_room(const GameState& state, const March& march) {
    double room = army_load(state, march.troops, march.hero);
    for (const auto& [res, amount] : march.cargo) room -= amount;
    return std::max(0.0, room);
}

bool rules::is_players_city(const MarchTarget& target) { return target.object.text().starts_with("p_"); }

bool rules::in_rally_army(const March& march) {
    return march.phase == MarchPhase::rally ||
           (march.kind == MarchKind::rally_join && march.phase == MarchPhase::idle);
}

void rules::stand(GameState& state, March& march, std::int64_t t) {
    if (march.phase != MarchPhase::idle) march.to = march_pos(state, march, static_cast<double>(t));
    march.phase = MarchPhase::idle;
    march.kind = MarchKind::move;
    march.target = {};
    march.idle_since = t;
    march.work_start = march.work_end = 0;
    march.back_path.clear();
    if (stands_at_home(state, march)) start_return(state, march, t);
}

void rules::home_if_inside(GameState& state, std::int64_t t) {
    for (const Id id : march_ids(state)) {
        March* const march = march_by_id(state, id);
        if (!march || !stands_at_home(state, *march)) continue;
        start_return(state, *march, t);
        state.commit();
    }
}

void rules::start_return(GameState& state, March& march, std::int64_t t) {
    constexpr std::int64_t SHORTEST = 3;
    if (const MapObject* const host = garrison_city(state, march)) {
        march.back_path = way_out_of(state, march, *host);
        march.back_from = march.back_path.empty() ? host->at() : march.back_path.front();
    } else {
        const Vec2 here = march_pos(state, march, static_cast<double>(t));
        march.back_path = home_path(state, here, march.troops, start_free(state, march, here), march.id);
        march.back_from = here;
    }
    march.phase = MarchPhase::back;
    march.back_start = march.back_end = t;
    march.fight_centre.reset();
    if (march.back_path.size() > 1)
        march.back_end +=
            travel_time(state, march.back_path, army_speed(state, march.troops, march.hero), SHORTEST);
}
