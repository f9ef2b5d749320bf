#pragma once

#include <cstdint>
#include <vector>

#include "base/geometry.h"

/// Where a ring map is open land: a kind for each cell, row by row. Beyond its edges all land is open.
struct FieldMask {
    enum Kind : std::uint8_t { FIELD, FOREST, ROCKS, SWAMP };

    int w = 0;                        ///< cells in a row, one more than the map's side
    std::vector<std::uint8_t> decor;  ///< the kinds
    std::vector<std::uint8_t> reach;  ///< 1 where armies can get to
    double keep = 0;                  ///< how much wider than usual the banks of rivers stay free of objects

    bool is_field(Vec2 p) const { return !holds(p) || decor[place(p)] == FIELD; }
    bool in_reach(Vec2 p) const { return !holds(p) || reach[place(p)] != 0; }
    /// Whether all cells that the area touches are open, and those beside its lower and right edges.
    bool rect_field(const Rect& area) const;

  private:
    bool holds(Vec2 p) const { return p.x >= 0 && p.y >= 0 && p.x < w && p.y < w; }
    std::size_t place(Vec2 p) const {
        return static_cast<std::size_t>(p.y) * static_cast<std::size_t>(w) + static_cast<std::size_t>(p.x);
    }
};
