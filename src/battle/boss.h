#pragma once

#include "base/random.h"
#include "battle/state.h"

namespace battle {

/// The boss's plain blow, which falls on all troops of side "a".
void strike_as_boss(BattleState& st, Random& luck);
void use_abilities(BattleState& st);

}  // namespace battle
