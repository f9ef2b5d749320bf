#pragma once

#include "game/state.h"

// What scouts tell of a city.

namespace rules {

/// Scouts have reached a computer's city: the player gets a report.
void scout_ai_city(GameState& state, Id city, std::int64_t t);

}  // namespace rules
