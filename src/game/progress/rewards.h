#pragma once

#include "game/state.h"

namespace rules {

/// Gives a player all of a reward and announces it. Answers what it was, for those who announce it
/// themselves: "500 еда, медали × 2".
std::string give_reward(GameState& state, const Reward& reward);

/// Announces what an action has brought. Where a kingdom decides, that waits for its answer.
void reward_toast(GameState& state, const std::string& text);

}  // namespace rules
