#pragma once

#include "nav/decks.h"

/// How far it is at least from anywhere to one place for an army that crosses water and rock on open decks
/// only. This guides searches: they don't run along a river before they think of its bridges.
class Bearings {
  public:
    static constexpr int NO_WAY = 1 << 28;

    /// `shut` names the gates that stop the army; the list has to stay.
    Bearings(const Decks& decks, const WayEnd& goal, std::span<const Id> shut);

    bool is_open(const Deck& deck) const { return std::ranges::find(shut_, deck.id) == shut_.end(); }

    /// From a cell of that land.
    int rest(Cell from, int land) const;

  private:
    struct End {
        Cell cell;
        int land = 0;
        int rest = NO_WAY;     ///< from here to the goal
        bool crosses = false;  ///< the rest begins with the deck
        bool settled = false;
    };
    void settle(std::vector<End>& ends, const std::vector<int>& lengths) const;

    std::span<const Id> shut_;
    Cell goal_;
    int goal_land_;
    std::vector<End> exits_;           ///< where a way to the goal leaves a land, by land
    std::vector<std::size_t> starts_;  ///< the first exit of each land
};
