#pragma once

#include "base/random.h"
#include "game/state.h"

/// Does something that no wish leads to, as players do who look what a button is for. False when there was
/// nothing of the kind to do.
bool follow_whim(GameState& game, Random& luck);
/// Leaves a fight before it is over. False when there is none.
bool flee(GameState& game, Random& luck);
