#pragma once

#include "content/rewards.h"
#include "game/events.h"
#include "game/state.h"

struct ActivityTask;

// The day's tasks: their points open chests.

namespace rules {

inline constexpr int MOST_POINTS = 100;

/// What a task counts.
double act_stat(const GameState& state, Counter stat);

/// Begins the tasks of today, where they have not begun yet.
void begin_day(GameState& state);
/// At 00:00 UTC, whoever watches.
void offer_day(const GameState& state, NextEvent& next);

/// What the player has done of a task today, and what it asks.
std::pair<double, double> activity_progress(const GameState& state, const ActivityTask& task);
int activity_points(const GameState& state);

/// By how much chests grow for who comes every day.
double activity_mult(const GameState& state);
/// What a chest holds today.
Reward activity_reward(const GameState& state, int chest);
bool can_open_chest(const GameState& state, int chest);
/// How many chests can be opened now.
int activity_ready(const GameState& state);
/// Opens a chest. The answer's `got` is what it held.
ActionResult claim_activity(GameState& state, int chest);

}  // namespace rules
