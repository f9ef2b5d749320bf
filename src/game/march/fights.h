#pragma once

#include "game/march/fight.h"
#include "game/state.h"

// Armies fight on the map, a second of battle in each second of the game.

namespace rules {

/// Lets a march fight an object, or join the player's march that fights it already. `after` is what follows
/// when it wins.
void begin_fight(GameState& state, Id march, Id object, std::int64_t t, AfterFight after);

/// Ends the fight of a march, and of all who have joined it, by a retreat. False when it is in none.
bool retreat_from_fight(GameState& state, Id march);

}  // namespace rules
