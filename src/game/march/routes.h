#pragma once

#include "game/state.h"
#include "nav/router.h"

// The ways of the player's armies. Each route says itself what is wrong with it: marches are refused when it
// is a mere `fallback`, orders to go to a point also when that lies in `forest`.
//
// `free` names objects that the army may enter, its target last; without a target it ends with an empty id,
// or is empty.

namespace rules {

inline constexpr std::string_view NO_PATH = "Нет пути: лес или закрытый проход";

/// The grid of the player's map, up to date.
NavGrid& nav(const GameState& state);

/// Looks at the player's map in advance, for about so many milliseconds of a frame: his first orders take
/// less time then.
void prepare_nav(const GameState& state, double budget_ms);

/// What an army may enter on its way to a target.
std::vector<Id> free_for(const MarchTarget& target);

/// From one place to another.
Route march_route(const GameState& state, Vec2 from, Vec2 to, const Army& army,
                  std::span<const Id> free = {});

/// Lets a route from the middle of a city begin at its wall, where no other army stands.
Route exit_edge(const GameState& state, Route route, const Army& army, std::span<const Id> free = {});

/// Ends a route to a target where the army stands to fight it.
Route edge_path_to(const GameState& state, Route route, const Army& army, const MarchTarget& target);

/// From a place into the player's city. The march that asks does not stand in its own way.
std::vector<Vec2> home_path(const GameState& state, Vec2 from, const Army& army,
                            std::span<const Id> free = {}, Id march = {});

/// The whole way of an army that leaves the city: from the wall to the place from where it fights its target,
/// or to a mere point, when the target is empty.
Route path_for(const GameState& state, const Army& army, const MarchTarget& target, Vec2 to);

/// Why the rings bar the way to a point or a target; "" when they don't.
std::string ring_block_to(const GameState& state, Vec2 from, Vec2 to, const MarchTarget& target = {});

/// Whether no march can be sent there, because it is forest.
bool forest_cell(const GameState& state, Vec2 p);

/// The object that a march may enter when it sets out from beside it.
std::vector<Id> start_free(const GameState& state, const March& march, Vec2 at);

}  // namespace rules
