#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/geometry.h"

/// A unit square of the map, named by the whole point in its middle.
struct Cell {
    int x = 0, y = 0;

    /// The cell of a point, which may be anywhere.
    static constexpr Cell at(Vec2 p) {
        return {math::to_int(math::round(p.x)), math::to_int(math::round(p.y))};
    }
    constexpr Vec2 middle() const { return {1.0 * x, 1.0 * y}; }
    constexpr Cell operator+(Cell o) const { return {x + o.x, y + o.y}; }
    constexpr Cell operator-(Cell o) const { return {x - o.x, y - o.y}; }
    constexpr bool operator==(const Cell&) const = default;
};

/// Whether a line passes through a cell, or meets its edge.
bool touches(Cell cell, Vec2 a, Vec2 b);

/// The cells from one corner to the other, both included.
struct CellBox {
    Cell from, to;

    static constexpr CellBox around(Cell a, Cell b) {
        return {{a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y},
                {a.x < b.x ? b.x : a.x, a.y < b.y ? b.y : a.y}};
    }
    constexpr CellBox grown(int by) const { return {from - Cell{by, by}, to + Cell{by, by}}; }
    constexpr CellBox within(const CellBox& o) const {
        return {{from.x < o.from.x ? o.from.x : from.x, from.y < o.from.y ? o.from.y : from.y},
                {to.x < o.to.x ? to.x : o.to.x, to.y < o.to.y ? to.y : o.to.y}};
    }
    constexpr bool holds(Cell c) const {
        return c.x >= from.x && c.y >= from.y && c.x <= to.x && c.y <= to.y;
    }
    constexpr bool touches(const CellBox& o) const {
        return from.x <= o.to.x && o.from.x <= to.x && from.y <= o.to.y && o.from.y <= to.y;
    }
    constexpr int width() const { return to.x - from.x + 1; }
    constexpr int height() const { return to.y - from.y + 1; }
};

/// Some cells of a square map, a bit for each: those that are closed to an army. All beyond the edges of the
/// map are, too.
class Cells {
  public:
    explicit Cells(int side);

    int side() const { return side_; }
    CellBox map() const { return {{0, 0}, {side_ - 1, side_ - 1}}; }

    bool has(Cell c) const { return !map().holds(c) || (word(c) >> (c.x % 64) & 1) != 0; }
    /// Cells beyond the edges stay as they are.
    void set(Cell c, bool held) {
        if (!map().holds(c)) return;
        const std::uint64_t bit = std::uint64_t{1} << (c.x % 64);
        word(c) = held ? word(c) | bit : word(c) & ~bit;
    }

    /// Adds those from `from` to `to` in one row, as far as they lie on the map.
    void add_row(int y, int from, int to);
    /// Adds those whose byte is not 0. There is a byte for each cell, row by row.
    void add(std::span<const std::uint8_t> bytes);
    /// Makes an area like that of another map of the same side.
    void copy(const Cells& other, const CellBox& area);

    /// The 64 cells from `c` to the right, the first one in the lowest bit.
    std::uint64_t row(Cell c) const;

    /// Whether the straight way touches none of them, not even a corner.
    bool clear(Vec2 from, Vec2 to) const;

  private:
    /// Calls `change(word, mask)` for each word in a part of a row, which lies on the map.
    template <class Change>
    void change_row(int y, int from, int to, Change change);

    std::size_t place(Cell c) const { return static_cast<std::size_t>(c.y * stride_ + c.x / 64); }
    const std::uint64_t& word(Cell c) const { return words_[place(c)]; }
    std::uint64_t& word(Cell c) { return words_[place(c)]; }

    int side_, stride_;
    std::vector<std::uint64_t> words_;
};
