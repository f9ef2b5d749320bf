#pragma once

#include "game/state.h"
#include "screens/dev/dev_words.h"

namespace dev {

/// Gives an offline player a kingdom of the version and side that the words ask for, all of it explored, with
/// his city and what belongs to it.
void build_kingdom(const DevWords& words, GameState& game);

/// Opens the fog everywhere.
void reveal_all(GameState& game);

}  // namespace dev
