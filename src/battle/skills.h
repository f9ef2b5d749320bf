#pragma once

#include "base/random.h"
#include "battle/state.h"

// Heroes gather rage and spend it on their skill.
namespace battle {

/// Rage from bonuses never lifts a hero above the cap; the arena has none.
double rage_add(const BattleState& st, double rage, double more);

/// Volleys and fires of earlier casts strike again.
void strike_pulses(BattleState& st, SideKey side);

/// Whether a hero may cast now.
bool is_ready(const BattleState& st, SideKey side, const BattleHero& hero);

/// Every hero that is ready casts.
void cast_skills(BattleState& st, SideKey side, Random& draws);

void gain_rage(BattleState& st, SideKey side);

}  // namespace battle
