#pragma once

#include "nav/nav_grid.h"
#include "nav/taut.h"

/// The shortest way from cell to cell over the whole map, found without any help, to compare with.
class PlainWay {
  public:
    explicit PlainWay(const Ground& ground) : closed(ground.terrain()), open_decks_(0) {
        ground.mark(closed, ground.terrain(), closed.map());
        open_decks_ = closed;
        for (const Deck& deck : ground.decks().all())
            for (const Cell cell : deck.cells) open_decks_.set(cell, false);
    }

    std::vector<Vec2> find(Vec2 from, Vec2 to) {
        std::vector<Vec2> way{from};
        for (const Cell cell : search_.way(open_decks_, closed.map(), Cell::at(from), Cell::at(to)))
            way.push_back(cell.middle());
        if (way.size() == 1) return {};
        way.push_back(to);
        pull_taut(open_decks_, way);
        return way;
    }

    Cells closed;  ///< all that stands in the way of an army

  private:
    Cells open_decks_;
    CellSearch search_;
};
