#pragma once

#include "battle/forces.h"
#include "game/city/hospital.h"
#include "game/state.h"

// Who defends the player's city, and what becomes of them.

namespace rules {

/// The first of the player's heroes who is in the city; empty when all are out.
HeroId defending_hero(const GameState& state);
/// The city's own soldiers with that hero.
BattleForce city_force(const GameState& state, HeroId hero);
/// After a battle the survivors and the lightly wounded go back into the city, all others to bed, as far as
/// there are any. The report learns what became of them.
void settle_defenders(GameState& state, const std::vector<BattleGroup>& groups, HeroId hero, Report& report);

/// A raid has reached the city.
void defend(GameState& state, const IncomingRaid& raid, std::int64_t t);

}  // namespace rules
