#pragma once

#include "game/events.h"
#include "game/state.h"

// The day's tasks.

namespace rules {

/// What a task counts.
double act_stat(const GameState& state, Id stat);

/// Begins the tasks of today, where they have not begun yet.
void begin_day(GameState& state);
/// At 00:00 UTC, whoever watches.
void offer_day(const GameState& state, NextEvent& next);

}  // namespace rules
