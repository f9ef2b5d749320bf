#pragma once

#include "game/march/report.h"
#include "game/state.h"

// What scouts tell of a city.

namespace rules {

/// How far the player's scouts are off: 0 where their numbers are exact.
double scout_acc(const GameState& state);
/// A number as such scouts tell it.
double fuzz(double v, double accuracy);

/// The player's own city, as others' scouts see it at a second.
ScoutView scout_view(const GameState& state, double accuracy, std::int64_t t);
/// A computer's city, as the player's scouts see it.
ScoutView ai_scout_view(const GameState& state, AiCityId city);

/// Tells the player what his scouts have seen in a city.
void add_scout_report(GameState& state, Id city, Vec2 at, ScoutView view, std::int64_t t);
/// They have reached a computer's city.
void scout_ai_city(GameState& state, Id city, std::int64_t t);

}  // namespace rules
