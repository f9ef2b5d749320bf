#pragma once

#include <string>

#include "base/record.h"
#include "kingdom/terrain.h"

/// Pictures and forests painted for one world name the geography that they were painted over, so that nobody
/// lays them over another.
struct Geography {
    std::string geo;        ///< digest of all lines, bridges and gates with two decimals
    std::string geo_shape;  ///< digest of what there is, without the coordinates
    std::string geo_v;      ///< the coordinates, 32-bit reals in Base64

    static constexpr Fields fields{field("geo", &Geography::geo),
                                   field("geo_shape", &Geography::geo_shape, omit_empty),
                                   field("geo_v", &Geography::geo_v, omit_empty)};
};

namespace geography {

Geography of(const Terrain& terrain);

/// The exact signature alone, `Geography::geo`.
std::string geo_sig(const Terrain& terrain);

/// Whether something with these marks fits the terrain. Coordinates may be off by a twentieth of a cell;
/// where the marks have none, the exact signature decides.
bool geo_ok(const Geography& marks, const Terrain& terrain);

}  // namespace geography
