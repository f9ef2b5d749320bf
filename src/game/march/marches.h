#pragma once

#include "game/state.h"

// What the rules on marches have in common. A `March&` holds until anybody else is called: a signal, the
// `World`, or a rule that uses one of them. Keep its id, and look it up again.

namespace rules {

/// Null once it is home, or lost.
March* march_by_id(GameState& state, Id id);
const March* march_by_id(const GameState& state, Id id);

/// The ids of all marches, for loops that others' deeds may disturb.
std::vector<Id> march_ids(const GameState& state);

/// How many soldiers a hero leads out of the city.
int march_capacity(const GameState& state, HeroId hero = {});
/// How many armies can be out at once; scouts and carts don't count.
int march_slots_by_town_hall(const GameState& state);
int march_slots(const GameState& state);
int armies_out(const GameState& state);

/// How much an army carries.
double army_load(const GameState& state, const Army& army, HeroId hero);
/// How much more a march can take with it.
double cargo_room(const GameState& state, const March& march);

/// Whether it is a city of a player, where others see even scouts go.
bool is_players_city(const MarchTarget& target);

/// Whether a march has joined an army of several players.
bool in_rally_army(const March& march);

/// Lets a march stand where it is, with nothing to do. At its own city it goes in.
void stand(GameState& state, March& march, std::int64_t t);
/// The same for those whose city has come to them.
void home_if_inside(GameState& state, std::int64_t t);
/// Sends it home from where it is. What it carries stays with it.
void start_return(GameState& state, March& march, std::int64_t t);

}  // namespace rules
