#pragma once

#include "game/state.h"
#include "kingdom/map_object.h"

// Behemoths are fought by several squads at once.

namespace rules {

/// How many squads may go against an object.
int rally_size(const MapObject& object);
/// The level that their heroes need.
int rally_hero_level(const MapObject& object);

/// The soldiers of all squads.
Army merge(std::span<const Squad> squads);

/// Whether a squad is the player's own: in an army of several players its leader's march has everybody's.
bool is_own(const GameState& state, const Squad& squad);
/// The player's own soldiers in a march.
Army own_troops(const GameState& state, const March& march);

}  // namespace rules
