#pragma once

#include "server/store.h"
#include "server/stored_kingdom.h"

/// Copies a stored kingdom, as it is, to where no save touches it: put back under their keys, its world and
/// players are the kingdom that they were. `tag` tells one copy from others. False when something is missing,
/// which the log tells.
Task<bool> back_up(Store& store, std::string tag, const StoredKingdom& kingdom);
