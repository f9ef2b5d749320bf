#pragma once

#include "base/geometry.h"

/// Where the upper left corner of the small map stands: below what ends at `above`, and clear of the buttons
/// for the zoom.
Vec2 minimap_place(Vec2 size, double above, const Rect& zoom);
