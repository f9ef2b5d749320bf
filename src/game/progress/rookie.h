#pragma once

#include "game/progress/quests.h"

// The newcomers' path: each of the first seven days opens tasks with a reward of their own.

namespace rules {

inline constexpr int ROOKIE_DAYS = 7;

/// 1 for the first 24 hours of the game.
int account_day(const GameState& state);

bool rookie_day_done(const GameState& state, int day);
inline bool rookie_claimed(const GameState& state, int day) { return state.daily.rookie.has(day); }
bool can_claim_rookie(const GameState& state, int day);
/// How many days can be claimed now.
int rookie_ready(const GameState& state);
bool claim_rookie(GameState& state, int day);

/// The hero whom the last day brings; empty when it brings none.
HeroId rookie_hero(const GameState& state);

}  // namespace rules
