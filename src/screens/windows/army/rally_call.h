#pragma once

#include "base/id.h"

/// How an army joins with those of the player's alliance.
struct RallyCall {
    Id joins;          ///< the rally of somebody else; none: the player calls his own,
    int wait_s = 600;  ///< which waits so long for others
    Id leader;         ///< to whose city armies go first
};
