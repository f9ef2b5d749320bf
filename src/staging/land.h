#pragma once

#include <functional>

#include "game/state.h"

// Lands to play on, and what is seen of them.

namespace staging {

/// Gives an offline player a ring-shaped kingdom, all of it explored, with his city and what belongs to it.
/// False where there can be none. A `side` that is too short stands for the usual one; `placed` players have
/// their cities already.
bool found_land(GameState& game, int version, int side, std::int64_t seed, int placed = 0);

/// Opens the fog everywhere.
void reveal_all(GameState& game);

/// The object of a kind that is nearest to the player's city, or null.
const MapObject* nearest(
    const GameState& game, ObjectKind kind,
    const std::function<bool(const MapObject&)>& fits = [](const MapObject&) { return true; });

}  // namespace staging
