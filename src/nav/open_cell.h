#pragma once

#include <algorithm>
#include <optional>

#include "kingdom/water.h"
#include "nav/cells.h"

/// Looks for an open cell near a closed one, ring by ring, and never across water or rock. The one that costs
/// the least detour on the way `toward` a place wins; without such a place, the nearest one. `accept(cell)`
/// can refuse.
template <class Accept>
std::optional<Cell> open_cell_near(const Cells& closed, const Water* water, Cell middle, int rings,
                                   std::optional<Vec2> toward, Accept accept) {
    std::optional<Cell> best;
    double least = 0;
    for (int r = 1, last = rings; r <= last; ++r) {
        const bool had_one = best.has_value();
        const auto look = [&](Cell by) {
            const Cell cell = middle + by;
            if (closed.has(cell)) return;
            const double detour =
                toward ? cell.middle().distance(*toward) - middle.middle().distance(*toward) : 0;
            const double score = by.middle().length() + detour;
            if (best && score >= least) return;
            if ((water && water->crosses(middle.middle(), cell.middle())) || !accept(cell)) return;
            best = cell, least = score;
        };
        for (int y = -r; y <= r; ++y)
            for (int x = -r; x <= r; x += std::abs(y) == r ? 1 : 2 * r) look({x, y});
        // On the way to a place, the next ring may still hold a better one.
        if (best && !had_one) last = std::min(last, toward ? r + 1 : r);
    }
    return best;
}
