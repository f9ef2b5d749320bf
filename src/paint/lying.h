#pragma once

#include "paint/tile.h"

namespace paint {

/// Paints what lies in the ground: rivers, swamps, beaches and worn paths.
void paint_lying(Tile& tile);

/// How far the map's edge is, less where its beach reaches in; at most 5.
float coast(const World& world, float x, float y);

}  // namespace paint
