#pragma once

#include "game/state.h"
#include "game/tick.h"

// Simulated games have a time of their own, which stands still until it is moved on.

/// When they begin: 2027-01-15, 08:00 UTC.
inline constexpr std::int64_t GAMES_BEGIN = 1'800'000'000;

/// Moves the time on, and lets all happen that is due by then.
inline void play_until(GameState& state, GameClock& clock, double time) {
    clock.freeze(time);
    // One tick leaves what is too much for it to the next.
    do rules::tick(state);
    while (state.last_seen < state.now());
}
