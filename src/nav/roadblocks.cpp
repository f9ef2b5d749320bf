/*
 * Answers in two steps whether newly appeared obstacles stand on a way. The constructor marks, in
 * a bitmap of 64 by 64 squares, those that each obstacle's bounding box touches. For each leg,
 * block() first asks may_block(), which can say yes where nothing stands, because the bitmap is
 * coarse and repeats; only then does it measure distances.
 */
#include "nav/roadblocks.h"

#include <bit>

#include "kingdom/obstacles.h"

namespace {

constexpr double SQUARE = 20;  ///< cells

int line_of(double coordinate) { return math::to_int(std::floor(coordinate / SQUARE)); }

/// The bits of a row from one square to another, round the edge where need be.
std::uint64_t bits(int from, int to) {
    // So wide a span covers all 64 columns, and a longer shift below would be undefined.
    if (to - from >= 63) return ~std::uint64_t{0};
    // Squares 62 to 65 give 15, turned to bits 62, 63, 0 and 1. A negative square turns the other
    // way.
    return std::rotl((std::uint64_t{2} << (to - from)) - 1, from);
}

}  // namespace

Roadblocks::Roadblocks(std::vector<Obstacle> obstacles) : obstacles_(std::move(obstacles)) {
    for (const Obstacle& obstacle : obstacles_) {
        const Vec2 at = obstacle.cell.middle();
        const Rect area = Rect::around(at, at).grown(obstacles::r_of(obstacle.kind));
        for (int row = line_of(area.top); row <= line_of(area.bottom); ++row)
            squares_[static_cast<std::size_t>(row & (SIDE - 1))] |=
                bits(line_of(area.left), line_of(area.right));
    }
}

bool Roadblocks::may_block(Vec2 a, Vec2 b) const {
    const Rect area = Rect::around(a, b);
    const std::uint64_t columns = bits(line_of(area.left), line_of(area.right));
    for (int row = line_of(area.top), last = line_of(area.bottom); row <= last; ++row)
        if ((squares_[static_cast<std::size_t>(row & (SIDE - 1))] & columns) != 0) return true;
    return false;
}

bool Roadblocks::block(std::span<const Vec2> way, Id target) const {
    constexpr double BESIDE = 0.75;
    for (std::size_t leg = 0; leg + 1 < way.size(); ++leg) {
        const Vec2 a = way[leg], b = way[leg + 1];
        if (!may_block(a, b)) continue;
        for (const Obstacle& obstacle : obstacles_) {
            const Vec2 at = obstacle.cell.middle();
            const double radius = obstacles::r_of(obstacle.kind);
            // With a radius of 1, an obstacle 1.7 from either end of the way is let off, but not
            // one 1.8 from both.
            if (geometry::segment_distance(at, a, b) < radius && obstacle.id != target &&
                at.distance(way.front()) > radius + BESIDE && at.distance(way.back()) > radius + BESIDE)
                return true;
        }
    }
    return false;
}
