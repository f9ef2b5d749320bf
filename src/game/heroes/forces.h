#pragma once

#include "battle/forces.h"
#include "game/state.h"

// What a player's armies bring into a battle, and how strong he is.

namespace rules {

/// Soldiers with every bonus that their player and the hero who leads them have. `in_city` is for those who
/// defend a city.
std::vector<BattleGroup> player_groups(const GameState& state, const Army& army, HeroId hero, bool in_city);

/// Adds a hero to one side of a battle, with skill, cards and artifact; a second hero brings no artifact.
/// `squad` is the one that he leads, or -1 for the whole side.
void hero_opts(const GameState& state, HeroId hero, BattleForce& force, bool second = false, int squad = -1,
               Id march = {});

/// Adds a squad of a march with its two heroes, of whom either may be missing.
void add_squad(const GameState& state, BattleForce& force, const Army& troops, HeroId hero, HeroId hero2,
               int squad, Id march);

double army_power(const Army& army);
/// All that the player has, in one number.
int power(const GameState& state);

}  // namespace rules
