#pragma once

#include "server/services/sites.h"
#include "server/services/strongholds.h"
#include "server/war/shrines.h"

/// Those who know what an attack does to its target.
struct Holders {
    Realm& realm;
    Strongholds& strongholds;
    Sites& sites;
    Shrines& shrines;
};

/// An army of several players fights the target that it has reached, to the end. Afterwards its squads have
/// their survivors, and everybody has his report. Answers how many seconds it took.
int fight_rally(const Holders& holders, GameState& leader, Id army, std::int64_t t);
