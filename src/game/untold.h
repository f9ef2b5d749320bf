#pragma once

#include "game/state.h"

namespace rules {

/// Whether a client only guesses when something ends that has begun at that second: its order is still on the
/// way, and begins it later in the kingdom.
inline bool is_untold(const GameState& state, std::int64_t start) {
    return state.ordered_at > 0 && start >= state.ordered_at;
}

/// The same of work in the city. What an order ends at once it also ends there.
inline bool is_untold(const GameState& state, const QueueEntry& work) {
    return !state.call.link && is_untold(state, work.start);
}

}  // namespace rules
