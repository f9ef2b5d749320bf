#pragma once

#include "game/state.h"

// What makes a hero's army better, most of all the talents on which he spends the points of his levels.

/// Shares by bonus, and "rage_start" in points.
using HeroBonuses = ByKind<Bonus, double>;

namespace rules {

/// All that a hero brings by himself: talents, stars, personal skill and passive bonuses, but no artifact.
/// Nothing for a hero that the player does not have.
HeroBonuses hero_bonuses(const GameState& state, HeroId id);
/// One of them.
double talent(const GameState& state, HeroId id, Bonus effect);
/// How much faster he gathers this one resource, beside what he adds to all.
double hero_gather(const GameState& state, HeroId id, Resource res);
/// Strength of his skill and his cards.
double skill_power(const GameState& state, HeroId id);

int talent_points(const GameState& state, HeroId id);
int talent_used(const GameState& state, HeroId id);
int talent_level(const GameState& state, HeroId id, BranchId branch, int node);
std::vector<const TalentBranch*> hero_branches(HeroId id);

/// Why the next point cannot go there; "" when it can.
std::string talent_block(const GameState& state, HeroId id, BranchId branch, int node);
bool learn_talent(GameState& state, HeroId id, BranchId branch, int node);
/// Gives all points back.
bool reset_talents(GameState& state, HeroId id);

/// Whether marches can take a second hero, who brings only his skill and cards.
bool second_hero_open(const GameState& state);

}  // namespace rules
