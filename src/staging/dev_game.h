#pragma once

#include "game/state.h"
#include "staging/dev_words.h"

/// Brings a game into the state that a developer asked for.
namespace staging {

/// Starts a new game where the words ask for one, on the land of that number if there is any.
void choose_game(const DevWords& words, GameState& game, std::optional<std::int64_t> land);

/// Levels, resources and staged scenes.
void change_game(const DevWords& words, GameState& game);

}  // namespace staging
