#pragma once

#include "game/state.h"

namespace rules {

/// The cards that suit a hero's role, the best first and one of each family. Those that other heroes wear are
/// left to them.
std::vector<CardId> pick_list(const GameState& state, HeroId hero);

}  // namespace rules
