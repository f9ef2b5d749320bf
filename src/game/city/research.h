#pragma once

#include "game/events.h"
#include "game/state.h"

namespace rules {

inline constexpr std::string_view ACAD_BUSY = "В академии уже идёт изучение";

int research_level(const GameState& state, ResearchId id);
/// Share by which all that was researched changes a value.
double research_bonus(const GameState& state, Bonus effect);

/// What the next level costs, how many seconds it takes, and which academy it needs.
Resources research_cost(const GameState& state, ResearchId id);
std::int64_t research_time(const GameState& state, ResearchId id);
int research_need_academy(const GameState& state, ResearchId id);

/// Why the next level cannot be started now; "" when it can.
std::string research_block(const GameState& state, ResearchId id);
bool start_research(GameState& state, ResearchId id);
void offer_research(const GameState& state, NextEvent& next);

}  // namespace rules
