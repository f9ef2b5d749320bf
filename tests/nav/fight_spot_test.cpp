/*
 * Fixes the geometry of the last steps before a fight: how far a city's edge lies in each
 * direction, where an army stops beside its target, and how its soldiers spread there. Expected
 * points are worked out from angles and distances around the target. y grows downwards, so a
 * city's front is at positive y.
 */
#include "nav/fight_spot.h"

#include "nav/city_edge.h"
#include "tests/kingdom/tables.h"

namespace {

using namespace fight_spot;

void expect_near(Vec2 p, Vec2 expected) { EXPECT_LT(p.distance(expected), 1e-6) << p.x << ", " << p.y; }

TEST(CityEdge, reaches_deeper_in_front) {
    const double diagonal = std::sqrt(0.5);
    EXPECT_NEAR(city_edge::city_edge_r({1, 0}), 4.23, 1e-9);
    EXPECT_NEAR(city_edge::city_edge_r({0, -1}), 3.84, 1e-9);
    EXPECT_NEAR(city_edge::city_edge_r({0, 1}), 4.84, 1e-9);
    // The edge has straight sides: on the diagonal the side at x = 4.23 is met before the front at
    // 4.84, which gives 4.23 / 0.7071 = 5.98.
    EXPECT_NEAR(city_edge::city_edge_r({diagonal, diagonal}), 4.23 / diagonal, 1e-9);
    EXPECT_FALSE(city_edge::in_city_edge({14.23, 10}, {10, 10}));
    expect_near(city_edge::city_edge_path({{30, 10}, {10, 10}}).back(), {14.23, 10});
    // This way starts inside the edge, 2 cells from the middle, and is still led outwards to it.
    expect_near(city_edge::city_edge_path({{12, 10}, {10, 10}}).back(), {14.23, 10});
}

TEST(FightSpot, lies_on_the_side_from_which_an_army_comes) {
    const auto end = [](Vec2 from, std::vector<Vec2> taken = {}) {
        return edge_path({from, {0, 0}}, ObjectKind::camp, taken).back();
    };
    expect_near(end({20, 0}), {2.7, 0});
    expect_near(end({0, 20}), {0, 2.7});
    expect_near(end({0, -20}), {0, -3.7});
    expect_near(end({20, 0}, {{1, 0}}), Vec2::at_angle(0.96) * 2.7);
    // With 0 and 0.96 radians taken, the mirrored angle comes next. Above the target the distance
    // grows by the sine, here to 2.7 + 0.819 = 3.519, and straight up to 3.7.
    expect_near(end({20, 0}, {{1, 0}, Vec2::at_angle(0.96)}),
                Vec2::at_angle(-0.96) * (2.7 - std::sin(-0.96)));
}

TEST(FightSpot, keeps_off_cities) {
    const std::array city{Vec2{0, -8}};
    EXPECT_FALSE(fight_spot_free({0, 0}, {0, -1}, ObjectKind::camp, city));
    EXPECT_TRUE(fight_spot_free({0, 0}, {0, 1}, ObjectKind::camp, city));
}

TEST(FightSpot, lines_soldiers_up) {
    EXPECT_EQ(fight_per_row(15, {1, 0}, 5), 4);
    EXPECT_EQ(fight_per_row(15, {0, 1}, 5), 5);
    EXPECT_EQ(fight_per_row(1, {0, 1}, 5), 2);
    const std::vector<Vec2> fan = fan_dirs({1, 0}, 3);
    expect_near(fan[0], {1, 0});
    expect_near(fan[1], Vec2::at_angle(0.75));
    expect_near(fan[2], Vec2::at_angle(-0.75));
}

TEST(FightSpot, measures_what_it_hides) {
    // The small rectangle lies within the large one and must not count twice: 32 of 64 is 0.5,
    // while a plain sum would give 36 of 64.
    EXPECT_EQ(rect_cover({0, 0, 8, 8}, std::array{Rect{0, 0, 4, 8}, Rect{0, 0, 2, 2}}), 0.5);
    // The squad of an army from the left stands there, so it hides what lies there.
    const std::array left{Rect{-6, -1, -4, 1}}, right{Rect{4, -1, 6, 1}};
    EXPECT_GT(fight_obj_cover({0, 0}, {-1, 0}, ObjectKind::camp, false, left), 0.9);
    EXPECT_EQ(fight_obj_cover({0, 0}, {-1, 0}, ObjectKind::camp, false, right), 0);
}

}  // namespace
