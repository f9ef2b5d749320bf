#pragma once

#include "game/state.h"

namespace rules {

/// Ends the city's shield now.
void drop_shield(GameState& state);

}  // namespace rules
