#pragma once

#include <span>

#include "kingdom/grid.h"
#include "kingdom/pieces.h"
#include "kingdom/terrain.h"

/// Keeps a map's open land together: ways lead through the forest to all that an army may want to reach.
class ForestWays {
  public:
    using Cells = std::vector<std::uint8_t>;

    /// The forest has a byte for each cell, and changes.
    ForestWays(const Terrain& terrain, Cells& forest);

    /// Cuts ways to all bridges, and to those of the cells that forest encloses.
    void open(std::vector<int> cells);
    /// Lets forest cover the small clearings that nobody can reach, and cuts ways to the large ones.
    void open_clearings();

    /// 1 where armies can get to.
    Cells reach() const;
    int cuts() const { return cuts_; }

  private:
    /// The open land, and on each island its largest piece.
    struct OpenLand {
        Pieces pieces;
        std::vector<int> main;
    };
    OpenLand open_land() const;
    int main_near(const OpenLand& land, int cell) const { return land.main[grid::at(islands_[cell])]; }

    void cut_way(int cell, const OpenLand& land);
    std::vector<int> find_way(int start, const OpenLand& land);

    const int w_;
    Cells& forest_;
    Cells decks_;
    Pieces islands_;              ///< land that only bridges join
    std::vector<int> landings_;   ///< the cells before both ends of each bridge
    std::vector<int> came_from_;  ///< while a way is sought, by cell; otherwise -1
    int cuts_ = 0;
};
