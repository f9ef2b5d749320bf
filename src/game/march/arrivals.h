#pragma once

#include "game/events.h"
#include "game/state.h"

// What happens to marches by themselves: they arrive, have done their work, and come home.

namespace rules {

void offer_marches(const GameState& state, NextEvent& next);

/// Opens the fog along the way of a march.
void reveal_path(GameState& state, const March& march);

}  // namespace rules
