/*
 * Random segments over closed cells must give the same answer as a geometric test of the cells one
 * by one, and places beyond the map must count as closed.
 */
#include "nav/cells.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "base/random.h"

namespace {

TEST(Cells, are_touched_by_whatever_meets_them) {
    Random random(1);
    for (int round = 0; round < 2000; ++round) {
        Cells closed(90);
        std::vector<Cell> list;
        for (int i = 0; i < 40; ++i) {
            const int x = random.whole(0, 89);
            const int y = random.whole(0, 89);
            list.push_back({x, y}), closed.set({x, y}, true);
        }
        // Halves go right through corners.
        const auto draw = [&random] { return random.whole(0, 178) * 0.5; };
        const double x1 = draw(), y1 = draw(), x2 = draw(), y2 = draw();
        // The quarter keeps both ends off whole and half coordinates, while the line between them
        // can still meet a corner exactly.
        const Vec2 a{x1 + 0.25, y1 + 0.25}, b{x2 + 0.25, y2 + 0.25};
        const bool touched = std::ranges::any_of(list, [=](Cell cell) { return touches(cell, a, b); });
        ASSERT_EQ(closed.clear(a, b), !touched) << x1 << ' ' << y1 << ' ' << x2 << ' ' << y2;
    }
}

TEST(Cells, end_with_the_map) {
    const Cells open(70);
    EXPECT_TRUE(open.clear({0, 0}, {69, 69}));
    EXPECT_FALSE(open.clear({60, 5}, {71, 5}));
    // Bit 0 is x = 60, so bits 0 to 9 are the map's last cells and bit 10, x = 70, is the first
    // beyond it.
    EXPECT_EQ(open.row({60, 5}), ~std::uint64_t{0} << 10);
    EXPECT_EQ(open.row({-3, 5}), 0b111U);
}

}  // namespace
