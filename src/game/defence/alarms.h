#pragma once

#include "game/march/others.h"
#include "game/state.h"

// Who comes for the player's city, as far as his watchtower sees it.

namespace rules {

/// Others' armies that are about to reach the city, in the order in which the kingdom tells of them.
std::vector<const OtherMarch*> hostile_marches(const GameState& state, std::span<const OtherMarch> others);

/// "Отряд [ВОЛК] Рагнар · около 1200 бойцов": how much of it, the watchtower decides.
std::string threat_name(const GameState& state, const OtherMarch& march);
/// The same with its way: "Отряд … идёт на ваш город · около 1200 бойцов — через 1:00".
std::string alarm_text(const GameState& state, const OtherMarch& march);

/// "Набег: Чёрная Застава · 1200 бойцов"
std::string raid_text(const IncomingRaid& raid);

}  // namespace rules
