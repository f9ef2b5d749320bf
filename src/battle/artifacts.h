#pragma once

#include "battle/state.h"

namespace battle {

/// Every artifact whose moment has come acts. What it deals lands at once and in full.
void fire_artifacts(BattleState& st, SideKey side);

}  // namespace battle
