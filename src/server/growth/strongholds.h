#pragma once

#include "server/growth/growth.h"

/// The objects of the former map by their ids.
using FormerObjects = OrderedMap<Id, MapObject>;

/// Moves the flags and forts of alliances to their members' cities, onto open ground. What finds no place is
/// paid back to whoever has built it.
void move_strongholds(Realm& realm, const Growth& growth, const FormerObjects& former, GrowthCounts& counts);
