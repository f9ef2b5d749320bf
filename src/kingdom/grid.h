#pragma once

#include <algorithm>

#include "base/geometry.h"

/// Square grids with `w` cells in a row. Cell (x, y) has the number y * w + x and stands for that point.
namespace grid {

constexpr std::size_t at(int cell) { return static_cast<std::size_t>(cell); }

/// Calls `use(cell, distance²)` for the cells around p, up to at least `r` away.
template <class Use>
void around(int w, Vec2 p, double r, Use use) {
    const int top = std::max(0, math::to_int(std::floor(p.y - r)));
    const int bottom = std::min(w - 1, math::to_int(std::ceil(p.y + r)));
    const int left = std::max(0, math::to_int(std::floor(p.x - r)));
    const int right = std::min(w - 1, math::to_int(std::ceil(p.x + r)));
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x) use(y * w + x, (Vec2{1.0 * x, 1.0 * y} - p).length_squared());
}

/// Calls `use(neighbour)` for the cells that share an edge with one: left, right, above, below.
template <class Use>
void beside(int w, int cell, Use use) {
    const int x = cell % w, y = cell / w;
    if (x > 0) use(cell - 1);
    if (x + 1 < w) use(cell + 1);
    if (y > 0) use(cell - w);
    if (y + 1 < w) use(cell + w);
}

}  // namespace grid
