#pragma once

#include "game/state.h"

/// Starts a new game. In a kingdom, the caller has given the state its `kingdom` and `home_cell`; offline it
/// gets a land of its own.
void new_game(GameState& state, Race race);
