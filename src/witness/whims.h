#pragma once

#include "base/random.h"
#include "game/state.h"

/// Does something that no wish leads to, as players do who look what a button is for. False when there was
/// nothing of the kind to do.
bool follow_whim(GameState& game, Random& luck);
/// Sends one army more to where another one goes, whose fight it joins. False when there is none.
bool back_up(GameState& game, Random& luck);
/// A tap that changes nothing else: he files an army for later.
bool save_preset(GameState& game, Random& luck);
/// Leaves a fight before it is over. False when there is none.
bool flee(GameState& game, Random& luck);
