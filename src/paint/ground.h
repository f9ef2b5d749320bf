#pragma once

#include "base/picture.h"
#include "paint/land.h"

namespace paint {

/// The ground of a whole kingdom in coarse maps; the screen adds the patterns.
class Ground {
  public:
    static constexpr int COLOURS = 3;  ///< pixels a cell

    explicit Ground(int side);

    /// Its part in one tile. Several tiles can be painted at once.
    void paint(const Land& land, int left, int top, int side);

    /// A pixel a cell: white in meadows, black in the steppe.
    Picture meadows() const;

    Picture colours;
    Picture weights;  ///< the share of each kind of ground, a pixel a cell
    Picture dirt;     ///< in the first channel, a pixel a cell
};

/// Above 0 where snow lies: on slopes that the sun leaves.
float snow_at(const Spot& s, float x, float y);

/// What the far view shows at a point, with the scenery as it is seen from there.
Tone far_colour(const Land& land, float x, float y, const Paint& scenery);

}  // namespace paint
