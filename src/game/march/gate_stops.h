#pragma once

#include "game/state.h"

class Zones;

namespace rules {

/// Stops marches short of a gate that has just shut to them, and tells how many. Only a kingdom's server
/// needs it. Every tick that plays something asks, so when a gate changes hands, and when those of the throne
/// open or shut, the `due` of all players on the map has to become 0.
int gate_shut_check(GameState& state, std::int64_t t);

/// Where a way crosses a gate: on which leg, how far along it, and where it enters the circle around the
/// gate.
struct GateCross {
    std::size_t leg = 0;
    double along = 0;
    Vec2 at;
};
std::optional<GateCross> gate_cross(std::span<const Vec2> way, Vec2 gate, double radius, const Zones& zones);

}  // namespace rules
