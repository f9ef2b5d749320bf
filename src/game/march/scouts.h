#pragma once

#include "game/state.h"

namespace rules {

/// Scouts have reached a point of the map, or a city that is no other player's: they look around, and go
/// home.
void arrive_scouts(GameState& state, Id march, std::int64_t t);

/// What stands where the fog has opened since, within an area: "лагерь ×3, источник маны".
std::string scout_found(const GameState& state, const Fog& before, const Rect& area);

}  // namespace rules
