#pragma once

#include "base/record.h"
#include "kingdom/terrain.h"

/// A forest that somebody painted, in a file that comes with the game. It names the world over which it was
/// painted, and fits no other.
struct PaintedForest {
    std::int64_t seed = 0;
    int size = 0;                       ///< side of the map
    int w = 0, n = 0;                   ///< cells in a row, and all of them
    std::string geo, geo_shape, geo_v;  ///< see `Geography`
    std::string d;                      ///< the cells, packed: forest where they are not 0

    static constexpr Fields fields{field("seed", &PaintedForest::seed, required),
                                   field("size", &PaintedForest::size, required),
                                   field("w", &PaintedForest::w, required),
                                   field("n", &PaintedForest::n, required),
                                   field("geo", &PaintedForest::geo),
                                   field("geo_shape", &PaintedForest::geo_shape),
                                   field("geo_v", &PaintedForest::geo_v),
                                   field("d", &PaintedForest::d, required)};

    /// Without a sound file the answer is a forest that fits no world.
    static PaintedForest load(const std::string& path);

    /// Its cells, or none where it does not fit.
    std::vector<std::uint8_t> cells_for(const Terrain& terrain, std::int64_t world_seed) const;
};
