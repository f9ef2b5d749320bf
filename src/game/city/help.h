#pragma once

#include "game/state.h"

namespace rules {

bool can_ask_help(const GameState& state, BuildingId key);
/// Asks the player's alliance to help with a building that is under way.
bool ask_help(GameState& state, BuildingId key);

}  // namespace rules
