#pragma once

#include "game/events.h"
#include "game/march/fight.h"
#include "game/state.h"

// Armies fight on the map, a second of battle in each second of the game. Nothing can change a fight but
// somebody who joins or leaves it: so it is known from the start when it ends, and until then it costs
// nothing.

namespace rules {

/// Lets a march fight an object, or join the player's march that fights it already. `after` is what follows
/// when it wins.
void begin_fight(GameState& state, Id march, Id object, std::int64_t t, AfterFight after);

/// The same, fought to its end at once. Tells whether the march has won.
bool battle_now(GameState& state, Id march, Id object, std::int64_t t);

/// Whether one of the player's marches fights an object.
bool is_fighting(const GameState& state, Id object);
/// The fight in which a march stands, its own or one that it has joined; null when there is none.
const Fight* fight_of(const GameState& state, const March& march);

/// Ends the fight of a march, and of all who have joined it, by a retreat. False when it is in none.
bool retreat_from_fight(GameState& state, Id march);

/// The second in which the fight of the march at that place of the list ends.
void offer_fight(const GameState& state, std::size_t place, NextEvent& next);

/// Plays a battle up to a second of the game. The attacked leader of a battle in the field has it from his
/// side, and it goes the same way.
void play_until(Fight& fight, std::int64_t t);
/// Works out when a fight ends if nobody interferes.
void foresee_end(Fight& fight);
/// Ends the fight of a march, whose battle is over: the survivors, the wounded, the loot, the report, and
/// where everybody goes next.
void finish_fight(GameState& state, Id march, std::int64_t t);

}  // namespace rules
