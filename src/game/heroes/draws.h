#pragma once

#include "game/state.h"

// Whatever a player draws follows from a salt, the player, the chest and its number. Who knows the salt can
// repeat it; the salt itself is told to nobody.

namespace rules {

/// A number from 0 to just below 1. `pool` is the chest's name, or "skill"; `tag` tells several numbers of
/// one draw apart.
double roll(std::string_view salt, std::string_view uid, std::string_view pool, int n,
            std::string_view tag = {});

/// What the player's numbers follow from. Empty when nothing can be drawn: a kingdom's player has a secret of
/// his own, or none.
std::string summon_salt(GameState& state);

}  // namespace rules
