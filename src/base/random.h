#pragma once

#include <cstdint>
#include <utility>

#include "base/hash.h"

/// A seeded generator: the same seed gives the same draws everywhere. Seeding costs no more than a draw, and
/// a copy continues where the original stands. Foreseeable, so never for keys or tokens.
///
/// Compilers evaluate the parts of an expression in different orders: draw twice in two statements.
class Random {
  public:
    explicit constexpr Random(std::int64_t seed)
        : state_(hash::mix(static_cast<std::uint64_t>(seed) + STEP)) {}

    constexpr std::uint32_t bits() { return static_cast<std::uint32_t>(next() >> 32); }

    /// From 0 to just below 1.
    constexpr double real() { return static_cast<double>(next() >> 11) * 0x1p-53; }
    constexpr double real(double from, double to) { return from + (to - from) * real(); }

    /// From `from` to `to`, both included.
    constexpr int whole(int from, int to) {
        if (to < from) std::swap(from, to);
        std::uint32_t count = static_cast<std::uint32_t>(to) - static_cast<std::uint32_t>(from) + 1;
        if (count == 0) return static_cast<int>(bits());
        std::uint64_t scaled = std::uint64_t{bits()} * count;
        if (static_cast<std::uint32_t>(scaled) < count) {
            // 2^32 draws don't divide evenly among the numbers: the surplus is drawn again.
            std::uint32_t surplus = (0 - count) % count;
            while (static_cast<std::uint32_t>(scaled) < surplus) scaled = std::uint64_t{bits()} * count;
        }
        return static_cast<int>(static_cast<std::uint32_t>(from) + static_cast<std::uint32_t>(scaled >> 32));
    }

    constexpr bool chance(double probability) { return real() < probability; }

    /// Puts a list into random order, from its end to its start.
    template <class List>
    constexpr void shuffle(List& list) {
        for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) {
            int other = whole(0, i);
            std::swap(list[i], list[other]);
        }
    }

  private:
    static constexpr std::uint64_t STEP = 0x9e3779b97f4a7c15;

    constexpr std::uint64_t next() { return hash::mix(state_ += STEP); }

    std::uint64_t state_;
};
