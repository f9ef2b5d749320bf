#include "game/march/routes.h"

#include "game/march/fight.h"
#include "game/march/position.h"
#include "game/march/speed.h"
#include "nav/fight_spot.h"

namespace {

/// The player as one who sends an army. Another march, which asks for its way, doesn't count as standing
/// anywhere.
Traveller traveller_of(const GameState& state, const Army& army, Id asking = {}) {
    constexpr double ON_ITS_WAY = 20;  // seconds in which a march leaves a city, or comes home
    Traveller who{.home = state.home_pos(),
                  .race = state.race,
                  .uid = state.uid,
                  .alliance = state.alliance,
                  .flies = rules::army_flies(army)};
    const double now = state.sys_time();
    for (const March& march : state.marches) {
        if (march.id == asking) continue;
        const bool leaves = march.phase == MarchPhase::out && march.path.size() > 1 &&
                            now - static_cast<double>(march.start) < ON_ITS_WAY;
        const bool returns = march.phase == MarchPhase::back && !march.back_path.empty();
        const double rest = static_cast<double>(march.back_end) - now;
        if (leaves) who.standing.push_back(march.path.front()), who.at_walls.push_back(march.path.front());
        if (returns && rest < ON_ITS_WAY) who.standing.push_back(march.back_path.back());
        if (returns && rest > 0) who.at_walls.push_back(march.back_path.back());
        if (march.phase == MarchPhase::idle || march.phase == MarchPhase::work)
            who.standing.push_back(rules::march_pos(state, march, now));
    }
    return who;
}

/// The directions in which the player's squads stand around a target that they fight.
std::vector<Vec2> sides_taken(const GameState& state, const MarchTarget& target) {
    std::vector<Vec2> sides;
    for (const March& march : state.marches)
        if (march.phase == MarchPhase::fight && march.fight && march.fight->target == target) {
            sides.clear();
            for (const FightSlot& slot : march.fight->slots) sides.push_back(slot.dir);
        }
    return sides;
}

/// On a player's device his city may be missing on the map.
std::optional<Vec2> own_city(const GameState& state) {
    return state.mode == GameState::Mode::deciding ? std::nullopt : std::optional(state.home_pos());
}

}  // namespace

NavGrid& rules::nav(const GameState& state) {
    state.nav->follow(state.now(), own_city(state));
    return *state.nav;
}

void rules::prepare_nav(const GameState& state, double budget_ms) {
    if (!state.nav->begin_follow(state.now(), own_city(state))) nav(state).prep(budget_ms);
}

std::vector<Id> rules::free_for(const MarchTarget& target) {
    if (target.empty()) return {};
    return {target.is_march() ? "march"_id : target.object};
}

Route rules::march_route(const GameState& state, Vec2 from, Vec2 to, const Army& army,
                         std::span<const Id> free) {
    const Traveller who = traveller_of(state, army);
    return Router(nav(state), who, state.now()).march_route(from, to, free);
}

Route rules::exit_edge(const GameState& state, Route route, const Army& army, std::span<const Id> free) {
    const Traveller who = traveller_of(state, army);
    return Router(nav(state), who, state.now()).exit_edge(std::move(route), free);
}

Route rules::edge_path_to(const GameState& state, Route route, const Army& army, const MarchTarget& target) {
    const std::vector<Vec2> taken = sides_taken(state, target);
    if (target.is_march()) {
        route.points = fight_spot::edge_path(route.points, ObjectKind::march, taken);
        return route;
    }
    const MapObject* const object = state.kingdom->objects.find(target.object);
    if (!object) return route;
    const Traveller who = traveller_of(state, army);
    return Router(nav(state), who, state.now()).edge_path_to(std::move(route), *object, taken);
}

std::vector<Vec2> rules::home_path(const GameState& state, Vec2 from, const Army& army,
                                   std::span<const Id> free, Id march) {
    const Traveller who = traveller_of(state, army, march);
    return Router(nav(state), who, state.now()).home_path(from, free);
}

Route rules::path_for(const GameState& state, const Army& army, const MarchTarget& target, Vec2 to) {
    const std::vector<Id> free = free_for(target);
    Route route = exit_edge(state, march_route(state, state.home_pos(), to, army, free), army, free);
    return target.empty() ? route : edge_path_to(state, std::move(route), army, target);
}

std::string rules::ring_block_to(const GameState& state, Vec2 from, Vec2 to, const MarchTarget& target) {
    const Traveller who = traveller_of(state, {});
    // The grid is still being made when a client begins. Gates are known without it.
    return Router(*state.nav, who, state.now())
        .ring_block_to(from, to, state.kingdom->objects.find(target.object));
}

bool rules::forest_cell(const GameState& state, Vec2 p) {
    const Traveller who = traveller_of(state, {});
    return Router(nav(state), who, state.now()).forest_cell(p);
}

std::vector<Id> rules::start_free(const GameState& state, const March& march, Vec2 at) {
    constexpr double REACH = 1.5;
    const MapObject* const object = state.kingdom->objects.find(march.target.object);
    if (!object) return {};
    const double distance = object->position_at(state.sys_time()).distance(at);
    if (distance > fight_spot::fight_ring(object->kind) + REACH) return {};
    return {object->id};
}
