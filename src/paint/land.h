#pragma once

#include <array>

#include "kingdom/kingdom.h"
#include "paint/brush.h"

namespace paint {

/// All that painters ask about a point. It is sampled four times a cell and mixed in between.
struct Spot {
    enum {
        RIVER,
        SHORE,  ///< how far the water's edge is; below 0 is water
        RIDGE,
        PATH,
        WOOD,
        SWAMP,
        ROCKS,
        CANOPY,
        HEIGHT,
        LIGHT,
        SEAT,  ///< 1 where the ground is worn, around what stands for good
        SUN,
        LUSH = SUN + 3,
        SOIL = LUSH + 3,
        BLOOM = SOIL + 3,
        BLOOMS = BLOOM + 3,
        FROST,
        PARCHED,
        STONY,
        COUNT
    };
    std::array<float, COUNT> v{};
    float operator[](int i) const { return v[static_cast<std::size_t>(i)]; }
    float& operator[](int i) { return v[static_cast<std::size_t>(i)]; }
    Tone tone(int i) const { return {(*this)[i], (*this)[i + 1], (*this)[i + 2]}; }
};

/// What the whole kingdom has, gathered once for all tiles.
struct World {
    explicit World(const Kingdom& kingdom);

    const Kingdom& kingdom;
    Water rivers, ridges, walls, paths;
    std::vector<WaterLine> rock;  ///< the lines of `ridges`; the throne's wall is built, not painted
    std::vector<Vec2> seats;      ///< of what stands for good
    bool has_bridges = false;     ///< small maps draw theirs themselves

    /// How far the map's edge is, in cells.
    float edge(float x, float y) const {
        const auto side = static_cast<float>(kingdom.size());
        return std::min(std::min(x, y), std::min(side - x, side - y));
    }
};

/// The land around one tile.
class Land {
  public:
    static constexpr int FINE = 4, MARGIN = 8;  ///< samples a cell; cells around the tile

    /// All in cells of the kingdom.
    Land(const World& world, int left, int top, int side);

    Spot at(float x, float y) const;
    float at(float x, float y, int what) const;

  private:
    int left_, top_;
    Grid<Spot> spots_;
};

}  // namespace paint
