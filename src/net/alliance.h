#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/id.h"

/// What the kingdom tells a player of his alliance.
struct AllianceView {
    /// An army that gathers before it leaves.
    struct Rally {
        Id id;
        std::string leader_name;
        std::int64_t launch_at = 0;  ///< second of the game
        bool joined = false;         ///< the player takes part
    };

    int help = 0;   ///< allies whom he could help to build
    int gifts = 0;  ///< that he has not opened
    std::vector<Rally> rallies;
};

/// An alliance in the list of all.
struct AllianceRow {
    Id id;
    std::string name, tag;
    int count = 0, max = 50;  ///< its members, and how many there can be
};
