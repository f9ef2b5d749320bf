#pragma once

#include "protocol/season.h"
#include "server/realm.h"

/// What a player is told of the season, by all services that know of it.
inline LiveView live_view(const Realm& realm, const GameState& player) {
    LiveView view{.now = realm.now()};
    for (const auto& service : realm.services()) service->show_season(player, view);
    return view;
}
