#pragma once

#include "engine/item.h"
#include "mapview/land_paint.h"

/// Trees and rocks of the painted ground that stand before somebody, drawn once more above him. `area` is
/// what may be seen of him and `foot` where he stands, all in map pixels; the item lies in them, too. False
/// when some of it has still to come.
bool draw_tree_cover(Item& item, const LandPaint& paint, double tile, const Rect& area, double foot);
