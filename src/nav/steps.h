#pragma once

#include <algorithm>

#include "nav/cells.h"

/// What steps from cell to cell cost, in whole numbers, so that every machine finds the same ways.
namespace steps {

inline constexpr int STRAIGHT = 10, DIAGONAL = 14;

/// Between two cells with nothing in the way.
constexpr int between(Cell a, Cell b) {
    const int across = a.x < b.x ? b.x - a.x : a.x - b.x, down = a.y < b.y ? b.y - a.y : a.y - b.y;
    return across < down ? STRAIGHT * (down - across) + DIAGONAL * across
                         : STRAIGHT * (across - down) + DIAGONAL * down;
}

inline int along(Vec2 a, Vec2 b) { return math::to_int(math::round(a.distance(b) * STRAIGHT)); }

}  // namespace steps
