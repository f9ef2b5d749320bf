#pragma once

#include "server/realm.h"
#include "server/war/war_state.h"

// Who leads in the war, the best first.

namespace standings {

std::vector<const war::Camp*> camps(const WarState& season);

struct Alliance {
    Id id;
    std::string tag;
    std::int64_t points = 0;
    const war::Camp* camp = nullptr;
};
/// All that have points.
std::vector<Alliance> alliances(const WarState& season);

struct Player {
    Id uid;
    std::int64_t points = 0;
};
std::vector<Player> players(const WarState& season, std::size_t most);

/// How a season stands, for the next ones to read.
WarResult result(const Realm& realm, const WarState& season);

/// The tags of the alliances that have sworn to a camp.
std::vector<std::string> tags(const WarState& season, Id camp);

}  // namespace standings
