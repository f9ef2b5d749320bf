#pragma once

#include "kingdom/land_cover.h"
#include "paint/tile.h"

namespace paint {

/// What on a painted tile can hide an army: only what stands before open land. So many cells around it belong
/// to its neighbours.
std::vector<land_cover::Run> find_cover(const Tile& tile, int around);

}  // namespace paint
