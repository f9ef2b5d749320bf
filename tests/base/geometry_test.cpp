/*
 * Checks vectors, rectangles, segments, lines and polygons. The rule that runs through it is that
 * areas side by side share no border point: rectangles and polygons own their lower edges and not
 * their upper ones, so a point on a common edge belongs to exactly one of them.
 */
#include "base/geometry.h"

#include <gtest/gtest.h>

namespace {

using Points = std::vector<Vec2>;

void expect_near(Vec2 a, Vec2 b) {
    EXPECT_NEAR(a.x, b.x, 1e-9);
    EXPECT_NEAR(a.y, b.y, 1e-9);
}

TEST(Vec2, TurnsFromXTowardsY) {
    Vec2 right{2, 0};
    expect_near(right.rotated(math::PI / 2), {0, 2});
    // The normal is the vector turned by a quarter from x away from y, with its length kept.
    expect_near(right.normal(), {0, -2});
    expect_near(Vec2::at_angle(math::PI / 6), {0.8660254037844386, 0.5});
    EXPECT_NEAR((Vec2{0, 3}).angle(), math::PI / 2, 1e-12);
    EXPECT_EQ((Vec2{3, 4}).normalised(), (Vec2{0.6, 0.8}));
    EXPECT_EQ(Vec2{}.normalised(), Vec2{});
}

TEST(Rect, edges_belong_to_one_side) {
    Rect left{0, 0, 2, 2}, right{2, 0, 4, 2};
    EXPECT_TRUE(right.contains({2, 0}));
    EXPECT_FALSE(left.contains({2, 0}));
    EXPECT_FALSE(left.overlaps(right));
    EXPECT_TRUE(left.touches(right));
    EXPECT_TRUE(left.grown(0.1).overlaps(right));
    // Shrinking by 1 on each side leaves a square of side 2 with no area.
    EXPECT_TRUE(left.grown(-1).empty());
    EXPECT_EQ(Rect::around(Points{{3, 1}, {-1, 5}, {0, 0}}), (Rect{-1, 0, 3, 5}));
}

TEST(Geometry, nearest_point_of_a_segment) {
    EXPECT_EQ(geometry::nearest_on_segment({1, 5}, {0, 0}, {4, 0}), (Vec2{1, 0}));
    EXPECT_EQ(geometry::nearest_on_segment({-1, 5}, {0, 0}, {4, 0}), (Vec2{0, 0}));
    // The nearest point is the end (4, 0), not a point on the line beyond it, so the distance is
    // that of (3, 4). The next line has a segment without length, which must not divide by zero.
    EXPECT_EQ(geometry::segment_distance({7, 4}, {0, 0}, {4, 0}), 5);
    EXPECT_EQ(geometry::segment_distance({3, 4}, {0, 0}, {0, 0}), 5);
}

TEST(Geometry, crossings_of_segments) {
    struct Case {
        Vec2 a, b, c, d;
        bool meet;
    };
    const Case cases[] = {
        {{0, 0}, {4, 4}, {0, 4}, {4, 0}, true},   // middle
        {{0, 0}, {4, 4}, {4, 0}, {0, 4}, true},   // the other way round
        {{0, 0}, {2, 2}, {0, 4}, {4, 0}, true},   // an end on the other
        {{0, 0}, {1, 1}, {0, 4}, {4, 0}, false},  // too short
        {{0, 0}, {4, 4}, {0, 4}, {1, 3}, false},  // the other too short
        {{0, 0}, {4, 4}, {1, 0}, {5, 4}, false},  // parallel
    };
    for (const Case& test : cases) {
        auto [a, b, c, d, meet] = test;
        EXPECT_EQ(geometry::crossing(a, b, c, d).has_value(), meet) << c.x << " " << c.y;
        // The cases are laid out so that those which meet do so at (2, 2).
        if (meet) expect_near(*geometry::crossing(a, b, c, d), {2, 2});
    }
}

TEST(Geometry, ways_along_a_line) {
    // The repeated point makes a piece without length. It adds nothing to 3 + 4 and must not upset
    // the point at distance 3, where it lies.
    Points line{{0, 0}, {3, 0}, {3, 0}, {3, 4}};
    EXPECT_EQ(geometry::length(line), 7);
    EXPECT_EQ(geometry::point_along(line, -1), (Vec2{0, 0}));
    EXPECT_EQ(geometry::point_along(line, 1), (Vec2{1, 0}));
    EXPECT_EQ(geometry::point_along(line, 3), (Vec2{3, 0}));
    EXPECT_EQ(geometry::point_along(line, 5), (Vec2{3, 2}));
    EXPECT_EQ(geometry::point_along(line, 99), (Vec2{3, 4}));

    // The turn has no sign, so a right turn also gives 90. Going straight back is 180, and a first
    // leg without length counts as no turn.
    EXPECT_NEAR(geometry::turn_degrees({0, 0}, {1, 0}, {1, -5}), 90, 1e-9);
    EXPECT_EQ(geometry::turn_degrees({0, 0}, {1, 0}, {0, 0}), 180);
    EXPECT_EQ(geometry::turn_degrees({0, 0}, {0, 0}, {1, 0}), 0);
}

// Squares side by side share no point and leave none out, whichever way round they run.
TEST(Geometry, points_on_edges_belong_to_one_polygon) {
    // The left square has a positive area and the right one, listed the other way round, a
    // negative one. The points tested include corners and the common edge x = 2, which belongs to
    // the right square.
    Points left{{0, 0}, {2, 0}, {2, 2}, {0, 2}}, right{{4, 0}, {2, 0}, {2, 2}, {4, 2}};
    EXPECT_GT(geometry::signed_area(left), 0);
    EXPECT_EQ(geometry::signed_area(right), -4);
    for (double y : {0.0, 1.0, 2.0}) {
        for (double x : {-1.0, 0.0, 1.0, 2.0, 3.0, 4.0}) {
            EXPECT_EQ(geometry::inside(left, {x, y}), (Rect{0, 0, 2, 2}.contains({x, y}))) << x << " " << y;
            EXPECT_EQ(geometry::inside(right, {x, y}), (Rect{2, 0, 4, 2}.contains({x, y}))) << x << " " << y;
        }
    }
    // The notch reaches down to (2, 1), so (2, 2) lies above it and outside. At x = 0.5 the
    // slanted edge is at 3.25, well above the second point.
    Points notched{{0, 0}, {4, 0}, {4, 4}, {2, 1}, {0, 4}};
    EXPECT_FALSE(geometry::inside(notched, {2, 2}));
    EXPECT_TRUE(geometry::inside(notched, {0.5, 2}));
}

// Holes run against their outline, so their area is taken away in this sum.
double total_area(const std::vector<Points>& polygons) {
    double sum = 0;
    for (const Points& polygon : polygons) sum += geometry::signed_area(polygon);
    return sum;
}

TEST(Geometry, difference_keeps_the_way_round) {
    Points square{{0, 0}, {10, 0}, {10, 10}, {0, 10}};
    Points slit{{4, -1}, {6, -1}, {6, 11}, {4, 11}}, hole{{4, 4}, {6, 4}, {6, 6}, {4, 6}};
    for (double way : {1.0, -1.0}) {
        // The slit cuts the full height and leaves two pieces of 4 x 10. The hole leaves an
        // outline and an inner ring, 100 - 4.
        auto halves = geometry::difference(square, slit);
        ASSERT_EQ(halves.size(), 2U);
        EXPECT_NEAR(geometry::signed_area(halves[0]), way * 40, 1e-6);
        EXPECT_NEAR(geometry::signed_area(halves[1]), way * 40, 1e-6);

        auto ring = geometry::difference(square, hole);
        ASSERT_EQ(ring.size(), 2U);
        EXPECT_LT(geometry::signed_area(ring[0]) * geometry::signed_area(ring[1]), 0);
        EXPECT_NEAR(total_area(ring), way * 96, 1e-6);

        EXPECT_TRUE(geometry::difference(hole, square).empty());
        // The second pass has the square the other way round while slit and hole stay as they are,
        // so the sign of the results has to come from the square alone.
        std::reverse(square.begin(), square.end());
    }
}

}  // namespace
