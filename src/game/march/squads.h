#pragma once

#include "game/march/march.h"
#include "kingdom/map_object.h"

// Behemoths are fought by several squads at once.

namespace rules {

/// How many squads may go against an object.
int rally_size(const MapObject& object);
/// The level that their heroes need.
int rally_hero_level(const MapObject& object);

/// The soldiers of all squads.
Army merge(std::span<const Squad> squads);

}  // namespace rules
