#include "paint/scenery.h"

#include <gtest/gtest.h>

#include "kingdom/painted_land.h"
#include "tests/kingdom/tables.h"

namespace {

constexpr int SIDE = 20, PX = 24;

/// A forested corner with a ridge and a river beside it.
class PaintedScenery : public testing::Test {
  protected:
    PaintedScenery() { paint::paint_scenery(tile, paint::Sprites(PX)); }

    const Kingdom kingdom{4217, 1200, 2};
    const paint::World world{kingdom};
    const paint::Land land{world, 352, 800, SIDE};
    paint::Tile tile{world, land, 352, 800, SIDE, PX};
};

TEST_F(PaintedScenery, stands_only_where_armies_cannot_go) {
    constexpr double BESIDE = 1.6;  // cells: a tree reaches so far over the edge of its wood
    const FieldMask& forest = *kingdom.forest();
    int covered = 0;
    for (int j = 0; j < tile.foot.height; ++j)
        for (int i = 0; i < tile.foot.width; ++i) {
            if (tile.foot.at(i, j) == paint::Tile::NOTHING) continue;
            ++covered;
            const Vec2 foot{tile.x_of(i), tile.top + tile.foot.at(i, j)};
            bool is_shut = world.ridges.river_dist(foot, 4) < Water::BANK + BESIDE;
            for (const Vec2 aside : {Vec2{}, {BESIDE, 0}, {-BESIDE, 0}, {0, BESIDE}, {0, -BESIDE}})
                is_shut |= !forest.is_field((foot + aside).rounded());
            ASSERT_TRUE(is_shut) << foot.x << ", " << foot.y;
        }
    EXPECT_GT(covered, tile.foot.width * tile.foot.height / 5);
}

// Each tile has the edge of its neighbours around it.
TEST_F(PaintedScenery, goes_on_in_the_next_tile) {
    constexpr int SHARED = 2, RIM = PaintedLand::RIM, BORDER = SHARED * PX / 2;  // between the two
    const int left = tile.left + SIDE - SHARED;
    const paint::Land beside(world, left, tile.top, SIDE);
    paint::Tile next(world, beside, left, tile.top, SIDE, PX);
    paint::paint_scenery(next, paint::Sprites(PX));
    int other = 0, covered = 0;
    for (int y = PX; y < (SIDE - 1) * PX; ++y)
        for (int x = BORDER - RIM; x < BORDER + RIM; ++x) {
            const paint::Paint &here = tile.canvas.at((SIDE - SHARED) * PX + x, y),
                               &there = next.canvas.at(x, y);
            other += std::abs(here.a - there.a) > 0.1f || std::abs(here.c.g - there.c.g) > 0.1f;
            covered += here.a > 0.5f;
        }
    EXPECT_GT(covered, PX * RIM);
    EXPECT_LT(other, covered / 50);
}

TEST_F(PaintedScenery, fills_the_woods) {
    const FieldMask& forest = *kingdom.forest();
    int bare = 0, wooded = 0;
    for (int y = tile.top + 1; y < tile.top + SIDE - 1; ++y)
        for (int x = tile.left + 1; x < tile.left + SIDE - 1; ++x) {
            bool is_deep = true;
            for (int n = 0; n < 9; ++n)
                is_deep &= forest.kind_at({x + n % 3 - 1.0, y + n / 3 - 1.0}) == FieldMask::FOREST;
            if (!is_deep) continue;
            ++wooded;
            bare += tile.canvas.at((x - tile.left) * PX, (y - tile.top) * PX).a < 0.5f;
        }
    EXPECT_GT(wooded, 20);
    EXPECT_LT(bare, wooded / 8);
}

}  // namespace
