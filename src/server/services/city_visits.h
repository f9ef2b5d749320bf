#pragma once

#include "server/services/market.h"
#include "server/services/rallies.h"
#include "server/services/reinforcements.h"

/// Those to whom marches to a city can belong.
struct Hosts {
    Realm& realm;
    Reinforcements& reinforcements;
    Rallies& rallies;
    Market& market;
};

/// A player's march has reached another player's city: it attacks, scouts, helps to hold it, joins a rally,
/// or brings goods.
void visit_city(const Hosts& hosts, GameState& player, Id march, Id city, std::int64_t t);
