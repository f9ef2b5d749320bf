#pragma once

#include "content/rings.h"
#include "kingdom/terrain.h"

/// The map of three rings around the throne: a wall, a river and a ridge, with rivers that run from the
/// second ring to the edge of the map.
namespace ring_map {

Terrain terrain(const RingTable& rings, std::int64_t seed, int size);

/// The tables give lengths for a map of 240 cells; this is how much longer they are on another.
constexpr double scale(int size) { return size / 240.0; }

}  // namespace ring_map
