
/*
 * Searches ways on the small meadow with its river and checks them point by point: over bridges
 * and around the river's end, past camps, to goals that are closed in or off the map, and for
 * those who fly. The number of points tells what happened: two mean a straight way, four a bridge
 * or a detour with two corners. Options hold for the one search they are given to, while objects
 * take effect through the grid's follow.
 */
#include "tests/nav/land.h"

namespace {

TEST(Ways, cross_a_river_along_its_bridge) {
    Land land;
    const std::vector<Vec2> way = land.way({30, 30}, {70, 70});
    ASSERT_EQ(way.size(), 4U);
    EXPECT_LT(way[1].distance({47.9, 50}), 1e-9);
    EXPECT_LT(way[2].distance({52.1, 50}), 1e-9);
    // Ways turn 0.3 cells beyond either end of the bridge, at 47.9 and 52.1. That makes two legs
    // of 26.84 and one of 4.2.
    EXPECT_NEAR(geometry::length(way), 57.88, 0.005);
}

TEST(Ways, lead_around_a_river_only_where_no_bridge_is_nearer) {
    WaterLine river = Land::terrain().lines()[0];
    // The points are 5 apart, so the river now ends at y = 45.
    std::erase_if(river.points, [](Vec2 point) { return point.y > 45; });
    river.bridges = {{.p = {50, 33}, .a = {48.2, 33}, .b = {51.8, 33}, .id = "b"}};
    // The grid is declared after the kingdom in Land, so it is built from the one given here.
    Land land{.kingdom = Kingdom(Terrain(100, {river}, {}))};
    // Over the bridge this is 8.45 + 4.2 + 8.45 = 21.1. From y = 44 the bridge would take 31.3, so
    // the next way can stay below 22 only around the end.
    EXPECT_LT(geometry::length(land.way({40, 30}, {60, 30})), 22);
    EXPECT_LT(geometry::length(land.way({40, 44}, {60, 44})), 22) << "here its end is nearer";
}

TEST(Ways, begin_and_end_on_a_bridge_too) {
    Land land;
    const Vec2 middle{50.3, 50.2};
    EXPECT_EQ(land.way(middle, {52.1, 50}).size(), 2U);
    const std::vector<Vec2> off = land.way(middle, {30, 30});
    ASSERT_EQ(off.size(), 3U);
    EXPECT_LT(off[1].distance({47.9, 50}), 1e-9) << "straight over the bank";
    EXPECT_EQ(land.way({30, 30}, middle).back(), middle);
    const Vec2 beyond{70, 70};
    // The places run from just before the western end of the deck almost to the eastern one.
    for (const double x : {48.1, 48.4, 48.5, 49.0, 49.9, 50.6, 51.4}) {
        const Vec2 place{x, 50.3};
        for (const std::vector<Vec2>& way : {land.way(place, beyond), land.way(beyond, place)}) {
            ASSERT_FALSE(way.empty());
            EXPECT_LT(geometry::length(way), 1.06 * place.distance(beyond)) << "first back to the other bank";
            // The far place lies to the east, so this holds in both directions. A way that first
            // went back to 47.9 would fail it.
            for (const Vec2 point : way) EXPECT_GE(point.x, x) << "a step back";
        }
    }
}

TEST(Ways, mind_shut_gates_for_one_search_only) {
    Land land;
    const std::array shut{Id("b")};
    EXPECT_TRUE(land.way({30, 30}, {70, 70}, {.shut = shut}).empty());
    EXPECT_EQ(land.way({30, 30}, {70, 70}).size(), 4U);
    // Nor do they walk over what lies right before it.
    for (const Vec2 point : land.way({46, 40}, {46, 60}, {.shut = shut})) EXPECT_LT(point.x, 47);
}

TEST(Ways, lead_over_no_bridge_whose_far_end_is_built_over) {
    Land land{.kingdom = Kingdom(Land::terrain({30, 90}))};
    int number = 0;
    // A camp closes three cells a side, so one at every second cell leaves no gap. The 72 camps
    // bury the eastern end of the bridge at y = 30, and only the one at y = 90 is left.
    for (int x = 52; x <= 66; x += 2)
        for (int y = 22; y <= 38; y += 2)
            land.put(Id("k" + std::to_string(++number)), ObjectKind::camp, {1.0 * x, 1.0 * y});
    const std::vector<Vec2> way = land.way({30, 30}, {80, 30});
    ASSERT_GT(way.size(), 3U);
    EXPECT_LT(way[1].distance({47.9, 90}), 1e-9) << "it takes the other one";
}

TEST(Ways, go_around_what_stands_there) {
    Land land;
    EXPECT_EQ(land.way({10, 20}, {40, 20}).size(), 2U);
    land.put("k1", ObjectKind::camp, {25, 20});
    EXPECT_EQ(land.way({10, 20}, {40, 20}).size(), 4U);
    const std::array free{Id("k1")};
    // A freed target is no obstacle for this search, so the way may end in its very middle.
    EXPECT_EQ(land.way({10, 20}, {25, 20}, {.free = free}), (std::vector<Vec2>{{10, 20}, {25, 20}}));
    EXPECT_EQ(land.way({10, 20}, {40, 20}, {.all = true}).size(), 2U);

    land.kingdom.objects.change("k1", [](MapObject& camp) { camp.alive = false, camp.respawn_at = 60; });
    land.grid.follow(59);
    EXPECT_EQ(land.way({10, 20}, {40, 20}).size(), 2U);
    // Nothing in the kingdom changes between the two follows. The camp counts as standing from the
    // very second of its return.
    land.grid.follow(60);
    EXPECT_EQ(land.way({10, 20}, {40, 20}).size(), 4U) << "time alone has brought it back";
}

TEST(Ways, end_at_a_goal_that_is_closed_in) {
    Land land;
    int number = 0;
    // Camps 3 apart close a ring without gaps. The corners are placed twice under different ids,
    // which does no harm to the ring.
    for (int i = -6; i <= 6; i += 3)
        for (const Vec2 at : {Vec2{20.0 + i, 44}, Vec2{20.0 + i, 56}, Vec2{14, 50.0 + i}, Vec2{26, 50.0 + i}})
            land.put(Id("k" + std::to_string(++number)), ObjectKind::camp, at);
    const FoundWay way = land.grid.find({40, 20}, {20, 50});
    EXPECT_TRUE(way.points.empty()) << "too far behind the wall";
    // This goal is just behind the closed row, which reaches to y = 45, while the one before is in
    // the middle of the ring.
    const FoundWay near = land.grid.find({40, 20}, {20, 46.5});
    ASSERT_FALSE(near.points.empty());
    EXPECT_EQ(near.points.back(), (Vec2{20, 46.5}));
}

TEST(Ways, to_places_beyond_the_map_end_at_its_edge) {
    Land land;
    // The goal is brought onto the map before the search. A number like 1e300 fits no cell
    // coordinate, so this cannot wait until it has become a cell.
    EXPECT_EQ(land.way({10, 10}, {-1e12, 20}).back(), (Vec2{0, 20}));
    EXPECT_TRUE(land.way({10, 10}, {50, 1e300}).empty()) << "in the middle of the river";
}

TEST(Ways, lead_those_who_fly_straight_over_water) {
    Land land;
    EXPECT_EQ(land.way({30, 30}, {70, 70}, {.flies = true}).size(), 2U);
    land.put("k1", ObjectKind::camp, {60, 60});
    // Flying lifts the river out of the way, but not the camp on the straight line.
    EXPECT_GT(land.way({30, 30}, {70, 70}, {.flies = true}).size(), 2U);
}

// Alone neither of the two would be in the way. Whichever comes last must not make the difference.
TEST(Ways, over_a_bridge_stay_open_whatever_came_first) {
    std::vector<Vec2> first;
    for (const bool turned : {false, true}) {
        // Each order gets its own land, so that nothing from the first round can decide the
        // second.
        Land land;
        const std::array places{Vec2{46, 48}, Vec2{46, 52}};
        land.put("k1", ObjectKind::boss, places[turned ? 1 : 0]);
        land.put("k2", ObjectKind::boss, places[turned ? 0 : 1]);
        const std::vector<Vec2> way = land.way({30, 50}, {70, 50});
        ASSERT_FALSE(way.empty());
        if (turned)
            EXPECT_EQ(way, first);
        else
            first = way;
    }
}

}  // namespace
