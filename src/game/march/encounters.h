#pragma once

#include "game/state.h"

// Bands of goblins roam the map, and fight whom they meet.

namespace rules {

/// Lets marches fight the bands that they have met in the last seconds; `since` is the second up to which
/// this has been looked at. After a longer pause only the present counts: nobody is robbed while he was away.
void check_encounters(GameState& state, std::int64_t since, std::int64_t t);

/// The first second after `t` in which a march may meet a band.
std::int64_t next_encounter(const GameState& state, std::int64_t t);

}  // namespace rules
