#pragma once

#include <functional>

#include "game/state.h"

/// Goes through the player's reports that have come since this was called last, the newest first. `seen`
/// keeps the number of each player's last one. Whoever has reports already when he is seen first won them in
/// another time.
void look_at_new_reports(const GameState& player, OrderedMap<Id, int>& seen,
                         const std::function<void(const Report&)>& look);
