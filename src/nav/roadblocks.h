#pragma once

#include <array>

#include "nav/ground.h"

/// Obstacles that have just appeared. Tells quickly which of thousands of ways they block.
class Roadblocks {
  public:
    explicit Roadblocks(std::vector<Obstacle> obstacles);

    bool empty() const { return obstacles_.empty(); }

    /// Whether one of them stands on the way. The way's target doesn't block it, nor does what stands right
    /// at one of its ends.
    bool block(std::span<const Vec2> way, Id target) const;

  private:
    static constexpr int SIDE = 64;  ///< squares in a row; beyond them the map repeats

    /// Whether any obstacle reaches the squares around a leg.
    bool may_block(Vec2 a, Vec2 b) const;

    std::vector<Obstacle> obstacles_;
    std::array<std::uint64_t, SIDE> squares_{};  ///< a number for each row
};
