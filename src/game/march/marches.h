#pragma once

#include "game/state.h"

// What the rules on marches have in common. A `March&` holds until anybody else is called: a signal, the
// `World`, or a rule that uses one of them. Keep its id, and look it up again.

namespace rules {

/// Null once it is home, or lost.
March* march_by_id(GameState& state, Id id);
const March* march_by_id(const GameState& state, Id id);

/// How much an army carries.
double army_load(const GameState& state, const Army& army, HeroId hero);
/// How much more a march can take with it.
double cargo_room(const GameState& state, const March& march);

/// Lets a march stand where it is, with nothing to do.
void stand(GameState& state, March& march, std::int64_t t);
/// Sends it home from where it is.
void start_return(GameState& state, March& march, std::int64_t t);

}  // namespace rules
