#pragma once

#include "server/realm.h"

/// Puts camps of the undead around a player's city, on the map where it stands. Answers their ids: fewer
/// where there is no room.
std::vector<Id> put_undead_camps(Realm& realm, const GameState& player);
