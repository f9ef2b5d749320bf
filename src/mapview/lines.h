#pragma once

#include <span>
#include <vector>

#include "kingdom/water.h"

// Rivers and ridges as lines for those who look from afar.

namespace lines {

/// With fewer points: of those between the ends, none is nearer than `step` to the one before it.
std::vector<Vec2> thin(std::span<const Vec2> points, double step);

/// Thinned and `scale` times as large. The second point of a closed line follows once more at its end, so
/// that a broad stroke closes without a gap.
std::vector<Vec2> band(const WaterLine& line, double step, double scale);

}  // namespace lines
