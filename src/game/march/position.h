#pragma once

#include "game/state.h"
#include "nav/territory.h"

struct MapObject;

// Where armies and their targets are. Times are game time; a real one gives the place between two seconds.

namespace rules {

/// The land on which the player's armies walk faster.
Territory territory_of(const GameState& state);

/// How far a march is on the leg that it walks, from 0 to 1.
double march_k(const March& march, double at);
/// The last point of its way out, or where it was sent.
Vec2 march_end(const March& march);

Vec2 march_pos(const GameState& state, const March& march, double at);
inline Vec2 march_pos(const GameState& state, const March& march) {
    return march_pos(state, march, state.sys_time());
}

/// The rest of the way of a march, from where it is. Nothing while it walks nowhere.
std::vector<Vec2> march_path_left(const GameState& state, const March& march, double at);

/// Where a march's target is. Nothing when there is none, or it has vanished.
std::optional<Vec2> obj_pos(const GameState& state, const MarchTarget& target, double at);

/// The city of another player in which a march stands, or null.
const MapObject* garrison_city(const GameState& state, const March& march);

/// In whole seconds, but at least `least`.
std::int64_t travel_time(const GameState& state, std::span<const Vec2> path, double speed,
                         std::int64_t least);

}  // namespace rules
