#pragma once

#include "content/rings.h"
#include "kingdom/terrain.h"

/// The map of three rings around the throne: a wall, a river and a ridge, with rivers that run from the
/// second ring to the edge of the map.
namespace ring_map {

Terrain terrain(const RingTable& rings, std::int64_t seed, int size);

/// The tables give lengths for a map of 240 cells; this is how much longer they are on another.
constexpr double scale(int size) { return size / 240.0; }

/// How far the rings lie from the centre, but for their noise.
struct Radii {
    double throne = 0, venets = 0, ridge = 0;
};
Radii ring_r(const RingTable& rings, int size);

}  // namespace ring_map
