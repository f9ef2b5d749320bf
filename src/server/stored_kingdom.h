#pragma once

#include "server/world_record.h"

/// A player's own record.
struct StoredPlayer {
    Id uid;
    json::Raw state;
    std::string salt;

    static constexpr Fields fields{field("uid", &StoredPlayer::uid, required),
                                   field("state", &StoredPlayer::state, required),
                                   field("salt", &StoredPlayer::salt)};
};

/// A kingdom as its storage has it, put together from its parts.
struct StoredKingdom {
    WorldCore core;
    std::string world;         ///< all but its players
    std::string newer = "{}";  ///< players who were saved with the world; their own records can be older
    OrderedMap<Id, StoredPlayer> players;
};
