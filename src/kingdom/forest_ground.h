#pragma once

#include <limits>
#include <span>

#include "kingdom/field_mask.h"
#include "kingdom/map_object.h"
#include "kingdom/terrain.h"

/// Where on a ring map forest can grow, how well each cell suits it, and of which kind it is there.
struct ForestGround {
    static constexpr int NOWHERE = std::numeric_limits<int>::min();

    ForestGround(const Terrain& terrain, std::int64_t seed, std::span<const MapObject> objects);

    std::vector<int> scores;  ///< by cell; `NOWHERE` in water, on rock, and on ground to keep clear
    std::vector<FieldMask::Kind> kinds;  ///< by cell
    int land = 0;                        ///< cells that are no water
    int rock = 0;                        ///< those of them that are rock

    bool can_grow(int cell) const { return scores[static_cast<std::size_t>(cell)] != NOWHERE; }
};
