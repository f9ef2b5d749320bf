#pragma once

#include "game/season/arena.h"

/// Replays as the kingdom stores them: some 2 KB of text each.
namespace duel_tape {

std::string pack(ArenaReplay replay);
/// An empty replay when the text makes no sense.
ArenaReplay unpack(const std::string& packed);

}  // namespace duel_tape
