#pragma once

#include "game/march/deeds.h"
#include "mapview/armies.h"
#include "mapview/host.h"
#include "mapview/land.h"

// What a finger means when it touches the map. Points are in cells.

/// What it depends on, beside the point.
struct MapSight {
    const MapLand& land;
    const MapArmies& armies;
    const MapHost& host;
    double zoom = 1;
    bool is_far = false;  ///< the whole kingdom is seen: its signs are as large as on the screen

    /// A reach in cells, but at least the whole of a sign that wide, in pixels of the screen.
    double reach(double cells, double sign) const;
};

/// Something on the map that is no army of the player's own.
struct MapAim {
    MarchTarget target;
    ObjectKind kind = ObjectKind::march;
    Vec2 at;
    std::string name;
    int level = 0;
    bool is_alive = false;
    bool takes_help = false;  ///< somebody else holds it, whom the player's armies could reinforce
    std::optional<rules::MarchDeed> deed;  ///< what armies can do to it
};

/// What an army does that is sent there, and how that reads: "Атаковать", "Идти сюда".
struct MapOrder : rules::MarchDeed {
    MarchTarget target;  ///< none where it only goes to a point
};

namespace picks {

inline constexpr double HOME_GOAL = 1.6;  ///< so near to his city the player means it,
inline constexpr double HOME_TAP = 2.6;   ///< and with a tap its whole picture

/// The cell beneath the finger. Beyond the edge of the land there is none: the nearest one counts.
Vec2 cell_on(const MapLand& land, Vec2 point);

bool is_home(const MapSight& sight, Vec2 point, double reach);
/// The player's nearest army under a point, or null.
const March* army_at(const MapSight& sight, Vec2 point);
/// The nearest of all other things under it.
std::optional<MapAim> aim_at(const MapSight& sight, Vec2 point);

MapOrder order_for(const std::optional<MapAim>& aim);

}  // namespace picks
