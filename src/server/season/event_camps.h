#pragma once

#include "server/realm.h"

/// Puts an event's camps around a player's city, on the map where it stands. Answers their ids: fewer where
/// there is no room. Of the sort "undead" they are "undead_2" and "undead_3".
std::vector<Id> put_event_camps(Realm& realm, const GameState& player, const std::string& sort);
