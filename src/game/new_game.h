#pragma once

#include "game/state.h"
#include "kingdom/objects.h"

/// Starts a new game. In a kingdom, the caller has given the state its `kingdom` and `home_cell`; offline it
/// gets a land of its own: a new one, or always the same of one seed.
void new_game(GameState& state, Race race, std::optional<std::int64_t> seed = {});

/// How the AI cities of a map stand towards somebody whom they don't know yet.
OrderedMap<AiCityId, AiCityState> new_neighbours(const MapObjects& objects, std::int64_t now);
