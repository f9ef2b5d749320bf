#pragma once

#include "game/events.h"
#include "game/state.h"
#include "nav/roadblocks.h"

// Marches get another way while they walk: when something new stands in it, or when their target was moved.

namespace rules {

/// Leads marches around what has just appeared. Each turns aside at most once in some seconds. Tells whether
/// any did.
bool repath_blocked(GameState& state, const Roadblocks& added, std::int64_t t);

/// Sends marches after their targets, which now stand elsewhere. Tells whether there were any.
bool repath_moved(GameState& state, std::span<const Id> moved, std::int64_t t);

// The land of an offline game is kept clear here, that of a kingdom by its server. These answer what they
// moved.

/// Nothing may stand right before a bridge.
std::vector<Id> fix_bridges(GameState& state);
/// Nor right beside the city. What a march is busy with stays until it has left.
std::vector<Id> fix_city_zone(GameState& state);
void offer_city_zone(const GameState& state, NextEvent& next);

/// The objects that marches are busy with.
std::vector<Id> zone_skip(const GameState& state);

}  // namespace rules
