#pragma once

#include "game/season/arena.h"
#include "protocol/reply.h"

/// Replays as the kingdom stores them: some 2 KB of text each.
namespace duel_tape {

Written<std::string> pack(ArenaReplay replay);
/// An empty replay when the text makes no sense.
ArenaReplay unpack(const Written<std::string>& packed);

}  // namespace duel_tape
