#pragma once

#include "nav/cell_search.h"
#include "nav/nav_layer.h"

/// What a search for a way wishes for beside its two ends.
struct WayOptions {
    bool flies = false;
    /// Obstacles that the army may enter, its target last. An empty last id, or none at all, says that it
    /// goes to a mere point of the map.
    std::span<const Id> free = {};
    std::span<const Id> shut = {};  ///< gates that don't let it through
    bool all = false;               ///< nothing that stands on the map is in the way
    bool soft = false;              ///< anywhere near the goal will do, even beyond some forest
    bool exact = false;             ///< rather none than a way that doesn't quite arrive
    int near_r = 4;                 ///< how far around a closed goal an open cell is looked for
};

struct FoundWay {
    std::vector<Vec2> points;  ///< from the first place to the last; none when there is no way
    bool partial = false;      ///< the goal is closed in: the last leg leads through what does that
};

/// One search. It opens and closes cells on its way, and leaves all as it was.
class WayFinder {
  public:
    /// Both places lie on the map.
    WayFinder(const Ground& ground, NavLayer& layer, CellSearch& cells, Vec2 from, Vec2 to,
              const WayOptions& options);
    WayFinder(const WayFinder&) = delete;
    WayFinder& operator=(const WayFinder&) = delete;
    ~WayFinder();

    FoundWay way();

    /// For developers who compare: cell by cell over the whole map.
    static inline bool looks_everywhere = false;

  private:
    using Stop = ChunkGraph::Stop;
    using Stops = std::vector<Stop>;

    bool flies() const { return &layer_.decks != &ground_.decks(); }
    const Water* water() const { return flies() ? nullptr : &ground_.water(); }
    bool is_shut(const Deck& deck) const;

    /// Opens the cells of more obstacles. False when there are none.
    bool enter(std::vector<Id> ids);
    void mark(const std::vector<Id>& ids);

    /// The deck on which a place lies, unless its gate is shut or some other cell was found for the place.
    const Deck* deck_under(Vec2 place, Cell found) const;
    bool is_open(Vec2 place) const;
    std::optional<Cell> start_cell() const;
    std::optional<Cell> goal_cell() const;

    WayEnd end_at(Vec2 place, Cell found) const;
    Stops connect(Cell from, Cell to);
    /// The very shortest way between two places near each other, unless a long detour might be shorter.
    Stops near_way(const WayEnd& from, const WayEnd& to);
    /// The way to the cell beside a closed-in goal that is nearest to it.
    Stops come_near(Cell goal, Cell from);

    /// Makes of the stops what an army walks, with the exact places at both ends.
    std::vector<Vec2> finish(Stops stops);
    void add_passage(std::vector<Cell>& cells, Vec2 end, Vec2 out) const;
    void fill(std::vector<Vec2>& leg, Vec2 next);

    const Ground& ground_;
    NavLayer& layer_;
    Cells& closed_;
    CellSearch& cells_;
    const Vec2 from_, to_;
    const WayOptions& options_;
    std::vector<Cell> gates_;  ///< of shut ones
    std::vector<Id> entered_;
};
