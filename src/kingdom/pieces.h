#pragma once

#include <algorithm>
#include <utility>
#include <vector>

/// The connected pieces of some cells of a square grid. Cells that share an edge belong together; a corner
/// is not enough.
class Pieces {
  public:
    struct Piece {
        int size = 0;
        int first = 0;  ///< the first of its cells, row by row
        int left = 0, top = 0, right = 0, bottom = 0;
    };

    /// Of all cells for which `has(cell)` is true, in a grid with `w` cells in a row.
    template <class Has>
    Pieces(int w, Has has);

    /// The place of a cell's piece, or 0 for a cell that belongs to none.
    int operator[](int cell) const { return places_[static_cast<std::size_t>(cell)]; }

    /// The pieces in the order of their first cells, from place 1 on.
    const Piece& piece(int place) const { return pieces_[static_cast<std::size_t>(place)]; }
    int count() const { return static_cast<int>(pieces_.size()) - 1; }

  private:
    /// Neighbouring cells of a row.
    struct Run {
        int from, to;
        int parent;  ///< an earlier run of the same piece, or itself
    };
    static int root_of(std::vector<Run>& runs, int run) {
        while (runs[static_cast<std::size_t>(run)].parent != run) {
            Run& at = runs[static_cast<std::size_t>(run)];
            at.parent = runs[static_cast<std::size_t>(at.parent)].parent;
            run = at.parent;
        }
        return run;
    }
    void number(std::vector<Run>& runs, int w);

    std::vector<int> places_;
    std::vector<Piece> pieces_{{}};
};

template <class Has>
Pieces::Pieces(int w, Has has) {
    std::vector<Run> runs;
    std::size_t above = 0;  // the first run of the row above that may touch the present one
    for (int row = 0; row < w; ++row) {
        const std::size_t start = runs.size();
        for (int cell = row * w, end = cell + w; cell < end;) {
            if (!has(cell)) {
                ++cell;
                continue;
            }
            const int from = cell;
            while (cell < end && has(cell)) ++cell;
            const int own = static_cast<int>(runs.size());
            runs.push_back({from, cell, own});
            while (above < start && runs[above].to + w <= from) ++above;
            for (std::size_t i = above; i < start && runs[i].from + w < cell; ++i) {
                const int one = root_of(runs, own), other = root_of(runs, static_cast<int>(i));
                const auto [early, late] = std::minmax(one, other);
                runs[static_cast<std::size_t>(late)].parent = early;
            }
        }
        above = start;
    }
    places_.resize(static_cast<std::size_t>(w) * static_cast<std::size_t>(w));
    number(runs, w);
}
