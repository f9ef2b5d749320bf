#pragma once

#include <array>

#include "nav/cells.h"

/// 16 × 16 cells, a bit for each, that can all be moved at once.
class Block {
  public:
    static constexpr int SIDE = 16;

    Block() = default;
    /// Those of a map that lie right of the corner and below it.
    Block(const Cells& cells, Cell corner) {
        for (int y = 0; y < SIDE; ++y)
            words_[static_cast<std::size_t>(y / 4)] |= (cells.row(corner + Cell{0, y}) & 0xffff)
                                                       << (y % 4 * SIDE);
    }

    void add(Cell c) { words_[place(c)] |= bit(c); }
    bool has(Cell c) const { return (words_[place(c)] & bit(c)) != 0; }
    bool empty() const { return (words_[0] | words_[1] | words_[2] | words_[3]) == 0; }

    Block operator|(const Block& o) const {
        return {words_[0] | o.words_[0], words_[1] | o.words_[1], words_[2] | o.words_[2],
                words_[3] | o.words_[3]};
    }
    Block operator&(const Block& o) const {
        return {words_[0] & o.words_[0], words_[1] & o.words_[1], words_[2] & o.words_[2],
                words_[3] & o.words_[3]};
    }
    Block operator~() const { return {~words_[0], ~words_[1], ~words_[2], ~words_[3]}; }

    /// All moved by one cell. Those that leave the block are gone.
    Block down() const {
        return {words_[0] << 16, words_[1] << 16 | words_[0] >> 48, words_[2] << 16 | words_[1] >> 48,
                words_[3] << 16 | words_[2] >> 48};
    }
    Block up() const {
        return {words_[0] >> 16 | words_[1] << 48, words_[1] >> 16 | words_[2] << 48,
                words_[2] >> 16 | words_[3] << 48, words_[3] >> 16};
    }
    /// All moved to the left, and all moved to the right.
    Block aside() const { return {aside(words_[0]), aside(words_[1]), aside(words_[2]), aside(words_[3])}; }

  private:
    Block(std::uint64_t a, std::uint64_t b, std::uint64_t c, std::uint64_t d) : words_{a, b, c, d} {}

    static std::size_t place(Cell c) { return static_cast<std::size_t>(c.y / 4); }
    static std::uint64_t bit(Cell c) { return std::uint64_t{1} << (c.y % 4 * SIDE + c.x); }
    static std::uint64_t aside(std::uint64_t word) {
        return (word << 1 & 0xfffefffefffefffe) | (word >> 1 & 0x7fff7fff7fff7fff);
    }

    std::array<std::uint64_t, 4> words_{};  ///< four rows each
};
