#pragma once

#include <span>

#include "nav/steps.h"

/// Finds the shortest way from cell to cell within a box of the map. It keeps its memory for the next time.
class CellSearch {
  public:
    static constexpr int ANY = 1 << 20;

    /// Leads straight from one place to another, whatever lies between them. It never costs less than steps
    /// would, since the search goes by these.
    struct Jump {
        Vec2 a, b;
        Cell from = Cell::at(a), to = Cell::at(b);
        int cost = std::max(steps::along(a, b), steps::between(from, to));
    };

    /// The cells where the way begins, turns and ends, or none when there is no way that costs at most so
    /// much. Only jumps lead out of closed cells, or into them.
    std::vector<Cell> way(const Cells& closed, const CellBox& box, Cell from, Cell to, int most = ANY,
                          std::span<const Jump> jumps = {});

    /// What the last way costs.
    int cost() const { return cost_; }

  private:
    struct Visit {
        int cost = ANY;
        std::uint8_t step = 0;  ///< the one that leads here
        bool settled = false;
    };
    std::vector<Visit> visits_;  ///< of the box, row by row
    std::vector<std::uint64_t> queue_;
    int cost_ = 0;
};
