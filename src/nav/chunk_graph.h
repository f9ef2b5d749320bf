#pragma once

#include "nav/bearings.h"

/// Finds long ways fast. The map is cut into square chunks; armies pass from one to the next through doors,
/// one in the middle of each open stretch of their border, or over a deck. What lies between the doors of a
/// chunk is only looked at when a search first comes there, and again after its cells have changed. So the
/// ways follow from the cells as they are, whatever happened before.
class ChunkGraph {
  public:
    static constexpr int SIDE = 16;  ///< of a chunk, in cells

    ChunkGraph(const Cells& closed, const Decks& decks);

    /// To be told of every cell that has opened or closed.
    void changed(Cell cell);
    void changed_all();

    /// Looks at one more chunk in advance. False when all are known.
    bool prepare();
    int across() const { return across_; }  ///< chunks in a row
    /// Doors and ends of decks in the chunks that are known.
    std::size_t nodes() const { return (nodes_ + ends_.size()) / 2; }

    struct Stop {
        Vec2 at;
        bool by_deck = false;  ///< one comes here along a deck
    };
    /// The way from one place to another, with both cells. Nothing when there is none. The bearings are those
    /// of the goal.
    std::vector<Stop> way(const WayEnd& from, const WayEnd& to, const Bearings& bearings);

  private:
    static constexpr int MOST_DOORS = SIDE / 2;  ///< in a border
    static constexpr int NO_WAY = 0xffff;
    static constexpr int BY_DECK = -1;

    /// A door, or an end of a deck.
    struct Node {
        std::uint32_t id = 0;
        Cell cell;               ///< on this side of the door
        std::uint16_t step = 0;  ///< half of the one through it
        std::uint16_t land = 0;
    };
    struct Chunk {
        bool known = false;
        std::vector<Node> nodes;
        std::vector<std::uint16_t> costs;  ///< from each of them to each
    };
    /// How the present search reaches a node.
    struct Visit {
        std::uint32_t search = 0;
        std::uint32_t from = 0;
        int cost = 0;
        int rest = 0;
        std::int16_t chunk = 0;  ///< through which it comes, or `BY_DECK`
        bool settled = false;
    };
    class Search;

    int number_of(Cell cell) const { return cell.y / SIDE * across_ + cell.x / SIDE; }
    Cell corner_of(int number) const { return {number % across_ * SIDE, number / across_ * SIDE}; }
    std::uint32_t first_end() const { return static_cast<std::uint32_t>(chunks_.size()) * 2 * MOST_DOORS; }

    const Node& end_of(std::uint32_t id) const { return ends_[id - first_end()]; }
    const Node& end_of(const Deck& deck, int end) const {
        return ends_[static_cast<std::size_t>(2 * (&deck - decks_.all().data()) + end)];
    }
    const Deck& deck_of(std::uint32_t id) const { return decks_.all()[(id - first_end()) / 2]; }
    /// The chunk on the other side of a door.
    int beyond(std::uint32_t door, int chunk) const;
    Cell cell_of(std::uint32_t door, int chunk) const;

    /// Those that one reaches from a cell within its chunk.
    std::vector<Node> nodes_from(Cell cell);
    /// Whether a cell lies in some small space into which no way leads from the other.
    bool is_shut_off(Cell cell, Cell from);

    const Chunk& chunk(int number);
    void find_nodes(int number, std::vector<Node>& nodes) const;
    /// From a cell of the chunk to each node.
    std::vector<std::uint16_t> costs_from(Cell from, int number, std::span<const Node> nodes) const;

    const Cells& closed_;
    const Decks& decks_;
    int across_;  ///< chunks in a row
    std::vector<Chunk> chunks_;
    std::vector<Node> ends_;  ///< of all decks
    std::size_t nodes_ = 0;   ///< of all chunks; a door belongs to two of them
    int prepared_ = 0;        ///< chunks before this one
    std::vector<Visit> visits_;
    std::uint32_t search_ = 0;
};
