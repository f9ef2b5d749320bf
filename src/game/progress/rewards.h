#pragma once

#include "game/state.h"

namespace rules {

/// Gives a player all of a reward and announces it. Answers what it was, for those who announce it
/// themselves: "500 еда, медали × 2".
std::string give_reward(GameState& state, const Reward& reward);

/// What a reward will bring, in the words of `give_reward`. Left out is what only the moment decides, and how
/// a ruler looks.
std::string reward_text(const GameState& state, const Reward& reward);

/// The same reward, as the player would get it now: "any hero" is the next of his people whom he lacks, or
/// medals once he has them all.
Reward reward_now(const GameState& state, const Reward& reward);
/// What a ruler or his city can wear: "рамка аватара «Бронзовый венец»".
std::string cosmetic_name(Id cosmetic);

/// Announces what an action has brought. Where a kingdom decides, that waits for its answer.
void reward_toast(GameState& state, const std::string& text);

}  // namespace rules
