#pragma once

#include "protocol/season.h"
#include "protocol/social.h"

struct GameState;

/// What a kingdom may tell of its events, for tests, pictures and measurements: full lists, and the longest
/// names that players can have.
namespace dev::news {

inline const std::string LONGEST_NAME = "ЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩЩ";

/// The event of that kind, in its last stage. It ends within a day.
EventView event(EventKind kind, std::int64_t now);
/// As if the player had taken the first `claimed` rewards.
PassView pass(std::int64_t now, std::int64_t points, int claimed);
/// The player is in an alliance, which is sworn to the first camp.
WarView war(std::int64_t now, WarPhase phase);
/// `city` is the player's: his heroes have fought there.
ArenaView arena(const GameState& city);

}  // namespace dev::news
