#pragma once

#include "kingdom/kingdom.h"

/// A place for a player's city, with what is to stand around it (see `province`).
struct Home {
    Vec2 cell;
    std::vector<MapObject> province;
};

/// Who looks for a home.
struct HomeSearch {
    std::int64_t seed = 0;   ///< the kingdom's; another one may find another place
    int n_players = 0;       ///< how many came before
    Race race = Race::none;  ///< in whose land it should lie; none: in any
    std::vector<Vec2> near;  ///< cities of allies
    Id moving;               ///< the city that is to move, if it stands on the map already
};

/// A free place, near allies if they have room beside them. Nothing when the kingdom is full.
std::optional<Home> find_home(const Kingdom& kingdom, const HomeSearch& search);

/// Whether a city there keeps its distance from all others, and from what may not stand beside one.
bool home_zone_ok(const MapObjects& objects, Vec2 p, Id skip = {});
