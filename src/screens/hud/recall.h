#pragma once

#include <string>
#include <vector>

#include "engine/callback.h"
#include "game/state.h"
#include "screens/shell/shell.h"

/// What the player is asked before armies turn back.
struct RecallQuestion {
    std::string head;
    std::string warning;  ///< "" when nobody gathers
};
RecallQuestion recall_question(int armies, int gatherers);

/// How many of them gather.
int recall_gatherers(const GameState& game, const std::vector<Id>& marches);

/// Calls armies home; where one gathers, or with `always`, the player is asked first, beside a point of the
/// canvas. `after` follows when they go.
void recall_marches(Shell& shell, std::vector<Id> marches, Vec2 at, bool always, Callback<void()> after);
