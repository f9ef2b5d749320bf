#pragma once

#include "game/state.h"

// What an army does, in one line. Head and detail have " · " between them.

namespace rules {

/// What its player sees it do: where the end of a fight is decided before, it fights until he has seen it.
MarchPhase shown_phase(const GameState& state, const March& march);
/// Where it does that.
Vec2 shown_pos(const GameState& state, const March& march);
/// "Идёт в атаку · 1:42"; "" while it waits for what others decide.
std::string march_status(const GameState& state, const March& march);
/// With its target, or what it has gathered: "Марш → клетка 120, 64 · 1:30".
std::string march_status_full(const GameState& state, const March& march);
/// "собрано 400 / 1200 еды"
std::string gather_line(const GameState& state, const March& march);

/// The soldiers of a march as they are now, also in the middle of a fight.
std::int64_t soldiers_now(const GameState& state, const March& march);

}  // namespace rules
