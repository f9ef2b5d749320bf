#pragma once

#include "game/state.h"

// What a town would have after days of play.

namespace staging {

/// A town of some days: soldiers, resources, and heroes to lead an army.
void grow(GameState& game);

/// Not higher than the building can be.
void set_level(GameState& game, BuildingId key, int level);

/// The day's first tasks are done, until they have brought so many points. Some chests are open.
void do_activity(GameState& game, int points, const std::vector<int>& opened);

/// The wall has been hit. Fire eats it for so many seconds more, if any.
void damage_wall(GameState& game, int burns_s);

}  // namespace staging
