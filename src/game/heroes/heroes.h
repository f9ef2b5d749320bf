#pragma once

#include "game/state.h"

namespace rules {

int hero_star_max(HeroId id);

/// Gives the player a hero at level 1. One that he has stays as it is.
void unlock_hero(GameState& state, HeroId id);

/// Gives stars to heroes from before there were any.
void migrate_heroes(GameState& state);

}  // namespace rules
