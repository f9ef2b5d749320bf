#pragma once

#include "kingdom/terrain.h"

/// The old map: tiles of 120 cells a side with two rivers and four ridges each. The offline game has one
/// tile, a kingdom four.
namespace old_map {

Terrain terrain(std::int64_t seed, int size, bool has_ridges);

}  // namespace old_map
