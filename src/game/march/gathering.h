#pragma once

#include "game/state.h"

// Armies gather what springs and nodes hold, and search ruins.

namespace rules {

/// Lets a march gather from the object at which it has arrived, as much as it still has room for.
void start_gather(GameState& state, Id march, Id object, std::int64_t t);
void start_search(GameState& state, Id march, std::int64_t t);

/// What a march has gathered so far.
double gather_got(const GameState& state, const March& march, std::int64_t t);
/// The same of all marches together, of one resource or of all.
double gathering_now(const GameState& state, std::optional<Resource> res = {});

/// Ends the gathering of a march before its time. It keeps what it has.
void stop_gather(GameState& state, March& march, std::int64_t t);
/// The same for a battle in the field, after which it may go on.
void pause_gather(GameState& state, March& march, std::int64_t t);
/// Goes on after that battle, with as much as is still there and fits. False when that is nothing.
bool resume_gather(GameState& state, Id march, std::int64_t t);
/// A march has done its work, and goes home.
void end_work(GameState& state, Id march, std::int64_t t);

}  // namespace rules
