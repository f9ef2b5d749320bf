#pragma once

#include "game/state.h"

namespace rules {

/// Whether rivers, ridges and forest don't stop an army: it has soldiers, and all of them fly.
bool army_flies(const Army& army);

/// In cells a minute. An army without soldiers moves as fast as scouts.
double army_speed(const GameState& state, const Army& army, HeroId hero = {});

}  // namespace rules
