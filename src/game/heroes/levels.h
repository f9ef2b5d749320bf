#pragma once

#include "game/state.h"

// How heroes grow: by experience, and their skills by medals.

namespace rules {

/// Experience from the hero's level to the next one.
double hero_exp_need(const GameState& state, HeroId id);
/// Answers how many levels the hero has gained.
int add_hero_exp(GameState& state, HeroId id, double amount);

/// Medals for the next level of the hero's skill; -1 when there is none.
int skill_medal_cost(const GameState& state, HeroId id);
bool can_upgrade_skill(const GameState& state, HeroId id);
bool upgrade_skill(GameState& state, HeroId id);

}  // namespace rules
