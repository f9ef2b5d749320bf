#pragma once

#include "game/state.h"

// Armies gather what springs and nodes hold, and search ruins.

namespace rules {

/// Lets a march gather from the object at which it has arrived.
void start_gather(GameState& state, Id march, Id object, std::int64_t t);

}  // namespace rules
