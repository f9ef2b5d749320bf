#pragma once

#include "server/realm.h"

/// What must hold in every kingdom after each of its seconds, whatever its players do. Answers what doesn't,
/// each with the player whom it concerns.
struct Breach {
    Id player;
    std::string what;
};
std::vector<Breach> inspect(const Realm& realm);
