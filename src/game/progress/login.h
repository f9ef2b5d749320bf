#pragma once

#include "game/state.h"

// Who comes every day is paid for it, better from day to day.

namespace rules {

/// Whether today's reward still waits.
bool daily_available(const GameState& state);
/// The days in a row on which the player came; one that is missed ends them.
int streak_now(const GameState& state);
/// The place of the next reward in the table.
int daily_index(const GameState& state);

bool claim_daily(GameState& state);

}  // namespace rules
