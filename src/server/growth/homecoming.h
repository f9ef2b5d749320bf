#pragma once

#include "server/growth/growth.h"

/// Brings every soldier and every sack that is under way into its owner's city: marches, garrisons, and the
/// cities at war. Nobody's army is on the map afterwards.
void bring_all_home(Realm& realm, GrowthCounts& counts);
