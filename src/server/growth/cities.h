#pragma once

#include "server/growth/growth.h"

/// Gives every city a place on the new map: the one that corresponds to its former, or another near its
/// allies. The alliances with the most cities choose first. Then each gets its province.
void settle_cities(Realm& realm, const Growth& growth, GrowthCounts& counts);
