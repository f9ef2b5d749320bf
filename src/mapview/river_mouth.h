#pragma once

#include "engine/item.h"
#include "kingdom/water.h"

/// Where a river leaves the land, it breaks through the beach and spreads into the sea.
struct RiverMouth {
    std::vector<Vec2> course;  ///< down to the sea and straight on, in cells
    double border = 0;         ///< so far along the course the land ends

    /// In map pixels, over beach and sea. The item needs the material of a river.
    void draw(Item& item, const Rect& land, double tile) const;
};

/// Those of one river. A lake has none, nor what ends inside the land.
std::vector<RiverMouth> river_mouths(const WaterLine& river, const Rect& land);
