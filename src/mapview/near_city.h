#pragma once

#include <span>

#include "game/march/march.h"
#include "mapview/land.h"

/// An army on the map, as far as cities change how it is seen. Places are in cells.
struct Walk {
    Vec2 at;
    MarchPhase phase{};
    std::span<const Vec2> way;  ///< of the leg that it walks, whole; none while it stands
    double start = 0, end = 0;  ///< of that leg
    double now = 0;
    Id uid, alliance;    ///< its owner's
    double least = 0.6;  ///< its scale in the gate of the player's city
};

/// Armies come out of cities and go into them: there nobody shall see one stand on a roof.
struct NearCity {
    double alpha = 1;
    double scale = 1;         ///< it is small in the gate, and grows on its way out
    bool is_behind = false;   ///< the player's city hides a part of it
    bool is_on_city = false;  ///< its picture and that of the player's city meet
};

NearCity near_city(const MapLand& land, const Walk& walk, double zoom);
