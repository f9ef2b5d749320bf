#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "kingdom/terrain.h"
#include "nav/cells.h"

/// A bridge, a pass or a gate as armies walk it: in at one end and along the axis to the other. Both ends lie
/// just beyond the banks.
struct Deck {
    Id id;
    std::array<Vec2, 2> ends;
    std::vector<Cell> cells;  ///< all that one walks on it and right before it
    std::vector<Cell> keep;   ///< where no object may cut it off

    Vec2 at(int end) const { return ends[static_cast<std::size_t>(end)]; }
    Cell cell(int end) const { return Cell::at(at(end)); }
    double length() const { return ends[0].distance(ends[1]); }
};

/// Where a way begins or ends: in a cell, and maybe on a deck.
struct WayEnd {
    Vec2 at;
    Cell cell;  ///< of that place, or an open one near it
    const Deck* deck = nullptr;
    std::vector<int> sides = {};  ///< ends of the deck from which one comes here along it

    bool is_along(const Deck& other, int end) const {
        return &other == deck && std::ranges::find(sides, end) != sides.end();
    }
};

/// All decks of a map, and the lands between its rivers and ridges.
class Decks {
  public:
    /// Closes water and rock, and also the middle of each deck: armies get across only from end to end.
    Decks(const Terrain& terrain, Cells& closed);

    std::span<const Deck> all() const { return decks_; }

    /// The deck that bears whoever stands there, anywhere between its ends; null beside decks.
    const Deck* under(Vec2 place) const;

    /// The number of the land that a cell lies in: one gets everywhere in it without a deck, unless objects
    /// or forest are in the way. 0: there is water or rock.
    int land_of(Cell cell) const;
    int lands() const { return lands_; }

  private:
    void close_middles(const Terrain& terrain, Cells& closed);
    void number_lands(const Cells& closed);

    std::vector<Deck> decks_;
    struct Run {
        int begin = 0, end = 0;  ///< the first cell, and the first one after it
        int land = 0;
    };
    std::vector<Run> runs_;            ///< of cells in a row that belong to one land
    std::vector<std::size_t> starts_;  ///< the first run of each row
    int lands_ = 0;
};
