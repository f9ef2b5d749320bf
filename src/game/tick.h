#pragma once

#include "game/state.h"

/// How long the kingdom server lets its players' events take, in each of its seconds. One for all players.
struct EventBudget {
    double deadline = 0;  ///< by the steady clock, in seconds
    double estimate = 0;  ///< what one more event is expected to take
    bool first = false;   ///< the next tick runs at least one event, so that nobody waits for ever
};

namespace rules {

/// Brings the player up to a second: all that has become due since happens in its order, each at its own
/// second. Until something is due this costs next to nothing. A tick that is already under way is not
/// disturbed. Answers false when the budget ended it early.
bool tick(GameState& state, std::int64_t now, EventBudget* budget = nullptr);
inline bool tick(GameState& state) { return tick(state, state.now()); }

}  // namespace rules
