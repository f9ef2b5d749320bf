#pragma once

#include "paint/tile.h"

namespace paint {

/// A stone arch over a river, with its shadow.
void build_bridge(Tile& tile, const Bridge& bridge);

}  // namespace paint
