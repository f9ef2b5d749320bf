#pragma once

#include "paint/land.h"

namespace paint {

/// Where the rivers of a piece of land are, for each of its samples.
struct Shores {
    /// In cells of the kingdom.
    Shores(const World& world, int left, int top, int side);

    Grid<float> lines;  ///< how far the nearest river's line is
    Grid<float> edges;  ///< how far the water's edge is; below 0 is water
};

}  // namespace paint
