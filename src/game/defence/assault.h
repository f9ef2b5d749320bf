#pragma once

#include "game/state.h"

// Players attack each other's cities. Both sides are decided at once, by the attacker's kingdom.

namespace rules {

/// How many allies' soldiers the player's embassy takes in, and how many there are.
int embassy_cap(const GameState& state);
int reinf_total(const GameState& state);

/// The attacker's march has reached the defender's city. False when they don't fight: a shield keeps it out.
bool pvp_battle(GameState& attacker, Id march, GameState& defender, std::int64_t t);

}  // namespace rules
