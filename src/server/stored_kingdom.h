#pragma once

#include "server/player_record.h"
#include "server/world_record.h"

/// A kingdom's world as its storage has it, put together from its parts. Its players' own records are read
/// one page at a time, see `Pages`.
struct StoredKingdom {
    WorldCore core;
    std::string world;                 ///< all but its players
    OrderedMap<Id, PlayerPart> newer;  ///< players who were saved with it; their own records can be older
};
