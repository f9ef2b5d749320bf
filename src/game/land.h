#pragma once

#include "game/events.h"
#include "game/state.h"

// What has been beaten, explored or emptied comes back to the map in its time. On a kingdom's map its server
// sees to that, for all players at once.

namespace rules {

/// Brings back what is due after one second, up to and including another.
void bring_back(Kingdom& kingdom, std::int64_t from, std::int64_t to);

/// The same for the land of one player.
void offer_returns(const GameState& state, NextEvent& next);

}  // namespace rules
