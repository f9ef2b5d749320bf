#pragma once

#include "game/march/others.h"
#include "game/state.h"

// Who comes for the player's city, as far as his watchtower sees it.

namespace rules {

/// Others' armies that are about to reach the city, in the order in which the kingdom tells of them.
std::vector<const OtherMarch*> hostile_marches(const GameState& state, std::span<const OtherMarch> others);

/// "Отряд [ВОЛК] Рагнар · около 1200 бойцов · герой Зугра": how much of it, the watchtower decides.
struct Threat {
    std::string who;
    std::string count, hero;  ///< each begins with " · ", or is empty

    std::string text() const { return who + count + hero; }
};
Threat threat(const GameState& state, const OtherMarch& march);
/// "Набег: Чёрная Застава · 1200 бойцов"
Threat threat(const IncomingRaid& raid);

/// With its way: "Отряд … идёт на ваш город · около 1200 бойцов — через 1:00".
std::string alarm_text(const GameState& state, const OtherMarch& march);

}  // namespace rules
