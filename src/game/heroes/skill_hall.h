#pragma once

#include "game/state.h"

// The skill hall: cards are drawn for scrolls, and one each day for nothing.

namespace rules {

/// Whether the day's free card waits.
bool free_today(const GameState& state);

/// Why so many cards cannot be drawn now; "" when they can. From ten on, `count` means ten.
std::string skill_summon_why(const GameState& state, int count, bool free);
/// Draws cards. The answer's `got` is a list of `CardRow`.
ActionResult skill_summon(GameState& state, int count, bool free);

/// Draws the player's next card and counts it, but does not give it to him yet.
CardId draw_card(GameState& state, std::string_view salt);

}  // namespace rules
