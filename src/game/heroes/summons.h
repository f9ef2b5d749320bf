#pragma once

#include "game/state.h"

namespace rules {

/// Brings older counts into the form of today, and starts the wait for the next free silver chest where it
/// does not run yet.
void settle_summons(GameState& state);

}  // namespace rules
