#pragma once

#include <functional>
#include <vector>

#include "game/state.h"

// Which of his armies a player chooses together.

namespace selection {

/// Whether a finger finds it on the map: all but scouts, and what has joined the army of somebody else.
bool is_touched(const March& march);
/// Whether a finger can draw it an order.
bool takes_orders(const March& march);

/// The leading one, and every other army that could be sent somewhere.
std::vector<Id> all(const GameState& game, Id lead);
/// The same for those in sight, for which `is_seen` answers.
std::vector<Id> in_sight(const GameState& game, Id lead, const std::function<bool(const March&)>& is_seen);

}  // namespace selection
