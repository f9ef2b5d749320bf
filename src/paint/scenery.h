#pragma once

#include "paint/sprites.h"
#include "paint/tile.h"

namespace paint {

/// Paints everything on a tile, from the ground up. `tree_size` is 1 where it is seen from near.
void paint_scenery(Tile& tile, const Sprites& sprites, float tree_size = 1);

}  // namespace paint
