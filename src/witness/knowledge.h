#pragma once

#include "net/net.h"
#include "server/realm.h"
#include "witness/differences.h"

// What a player's client knows, beside what is so. `player` is he himself, as the kingdom has him.

/// His city and armies, his fights and reports, and what stands on the map, as far as he may know.
Differences knowledge_of_himself(GameState& client, GameState& player);
/// The armies and fights of others.
Differences knowledge_of_others(const Net& client, const Realm& realm, const GameState& player);
/// His alliance with its rallies, the week's event, the season and the war.
Differences knowledge_of_events(const Net& client, const Realm& realm, const GameState& player);
