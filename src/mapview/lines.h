#pragma once

#include <span>
#include <vector>

#include "engine/item.h"
#include "kingdom/water.h"

// Rivers and ridges as lines for those who look from afar, and the ways of armies.

namespace lines {

/// With fewer points: of those between the ends, none is nearer than `step` to the one before it.
std::vector<Vec2> thin(std::span<const Vec2> points, double step);

/// Thinned and `scale` times as large. The second point of a closed line follows once more at its end, so
/// that a broad stroke closes without a gap.
std::vector<Vec2> band(const WaterLine& line, double step, double scale);

struct Dashes {
    Colour colour;
    double width = 6, length = 22;
};
/// What of a way lies within `view`, over a dark ground. Its dashes lie still while the army at its beginning
/// walks over them.
void draw_way(Item& item, std::span<const Vec2> way, const Dashes& dashes, const Rect& view);

}  // namespace lines
