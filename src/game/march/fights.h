#pragma once

#include "game/events.h"
#include "game/march/fight.h"
#include "game/state.h"

// Armies fight on the map, a second of battle in each second of the game.

namespace rules {

/// Lets a march fight an object, or join the player's march that fights it already. `after` is what follows
/// when it wins.
void begin_fight(GameState& state, Id march, Id object, std::int64_t t, AfterFight after);

/// Whether one of the player's marches fights an object.
bool is_fighting(const GameState& state, Id object);

/// Ends the fight of a march, and of all who have joined it, by a retreat. False when it is in none.
bool retreat_from_fight(GameState& state, Id march);

/// The next second in which the fight of the march at that place of the list has to be played. Since it is
/// decided from the start, that can be the one in which it ends.
void offer_fight(const GameState& state, std::size_t place, NextEvent& next);

}  // namespace rules
