#include "screens/hud/minimap_place.h"

#include <algorithm>

Vec2 minimap_place(Vec2 size, double above, const Rect& zoom) {
    constexpr Vec2 USUAL{20, 270};
    constexpr double GAP = 6;
    const double highest = above + GAP, lowest = zoom.top - GAP - size.y;
    const double top = std::max(USUAL.y, highest);
    if (top <= lowest) return {USUAL.x, top};
    if (highest <= lowest) return {USUAL.x, lowest};
    return {zoom.right + GAP, top};
}
