#pragma once

#include <array>

#include "content/rings.h"

/// How much a cell suits forest: it grows along ridges, walls, rivers and the borders between lands, and in
/// patches where the noise is high. Whole numbers, so that every machine picks the same cells.
class ForestTaste {
  public:
    explicit ForestTaste(const ForestRules& rules);

    /// Distances beyond these are all the same to it.
    static constexpr double RIDGE = 14, WALL = 12, RIVER = 10;

    struct Cell {
        double ridge = RIDGE, wall = WALL, river = RIVER;  ///< how far they are
        bool on_seam = false;                              ///< between two lands
        double big = 0, small = 0;                         ///< noise in large and in small patches
        bool among_homes = false;                          ///< in ring I
    };
    int score(const Cell& cell) const;

  private:
    /// Falls from 1024 with the distance, looked up in eighths of a cell.
    template <int CAP>
    class Nearness {
      public:
        explicit Nearness(double fade);
        int at(double distance) const { return values_[static_cast<std::size_t>(distance * 8 + 0.5)]; }

      private:
        std::array<int, CAP * 8 + 2> values_;
    };

    Nearness<14> far_{5};
    Nearness<10> near_{3};
    int ridge_, wall_, river_, seam_, home_;
};
