#pragma once

#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/march/others.h"

// Fights as those see them who take no part.

/// One that is under way, up to the second `t`.
FightView view_of_fight(const GameState& player, March& march, std::int64_t t);

/// One that has been reported. `start` is the time of its first frame.
FightView view_of_report(const GameState& player, const Report& report, std::int64_t start);
