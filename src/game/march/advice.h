#pragma once

#include "game/march/battle_report.h"

/// Why an attack was lost, and what the player can do about it.
struct DefeatAdvice {
    std::string why, todo;
    std::string guard;  ///< how the enemy recovers; "" where he doesn't
    BuildingId train;   ///< trains whom he needs; none when soldiers alone won't do
    int wounded = 0;    ///< that he can heal
};

namespace rules {

/// Nothing where there was no such defeat.
std::optional<DefeatAdvice> defeat_advice(const Report& report, Race race);

/// Where the player's losses went; "" when there were none.
std::string loss_reason(const Report& report, Race race, bool has_hospital);

/// By which rule a newcomer's wounded go home instead of dying.
std::string rookie_note(Race race);

}  // namespace rules
