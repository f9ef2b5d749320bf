#pragma once

#include "game/state.h"

namespace rules {

/// Whether a client leaves it to the kingdom to end what has begun here at that second: an order was under
/// way by then, and what follows from it begins later there.
inline bool is_untold(const GameState& state, std::int64_t start) {
    return state.ordered_at > 0 && start >= state.ordered_at;
}

/// The same of work in the city. But what an order hurries ends here as soon as it is tried.
inline bool is_untold(const GameState& state, const QueueEntry& work) {
    return !state.call.link && is_untold(state, work.start);
}

}  // namespace rules
