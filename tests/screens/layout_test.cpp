/*
 * Builds whole city plans and checks the rules that scattered things must keep, rather than each
 * single position. Distances are measured in grid cells, where the city is a square of 26 by 26
 * around (13, 13), while the camera works in world units, with iso() leading from one to the
 * other. The plan is made anew on each call and must come out the same, which is why a few exact
 * counts can be checked as well.
 */
#include <gtest/gtest.h>

#include <set>

#include "screens/city/camera.h"
#include "screens/city/life.h"
#include "screens/city/plan.h"
#include "screens/city/scenery.h"

namespace {

using city::iso;

// By default each picture is said to exist, so the plan is complete without loading any. A test
// that passes its own function sees what the planner does when some are missing.
CityPlan plan(
    Race race = Race::humans, const city::HasPicture& has_picture = [](const auto&) { return true; }) {
    return city::plan_city(race, has_picture);
}

std::vector<Vec2> places(const std::vector<CityPlan::Prop>& props) {
    std::vector<Vec2> all;
    for (const CityPlan::Prop& prop : props) all.push_back(prop.at);
    return all;
}

TEST(city_layout, cells_lie_in_the_world_as_diamonds) {
    // World x is 64 times the difference of the cell coordinates and y is 32 times their sum: (26,
    // 0) gives 26 × 64 = 1664 and 26 × 32 = 832. grid() has to undo this exactly, fractions
    // included.
    EXPECT_EQ(iso({13, 13}), (Vec2{0, 832}));
    EXPECT_EQ(iso({26, 0}), (Vec2{1664, 832}));
    const Vec2 p{3.5, 21.25};
    EXPECT_EQ(city::grid(iso(p)), p);
}

TEST(city_layout, is_the_same_every_time_and_for_every_race) {
    const CityPlan humans = plan(), again = plan(), orcs = plan(Race::orcs);
    EXPECT_EQ(places(humans.trees), places(again.trees));
    EXPECT_EQ(places(humans.trees), places(orcs.trees));
    EXPECT_EQ(places(humans.decor), places(orcs.decor));
    EXPECT_EQ(humans.clouds.back().centre, orcs.clouds.back().centre);
    // The race changes the picture of a tree but not its place.
    EXPECT_NE(humans.trees[0].picture, orcs.trees[0].picture);
}

TEST(city_layout, trees_leave_room_for_all_else) {
    const CityPlan city = plan();
    // Keeps the loop below from passing on a plan with hardly any trees.
    EXPECT_GT(city.trees.size(), 60u);
    for (const Vec2 at : places(city.trees)) {
        SCOPED_TRACE(testing::Message() << at.x << ' ' << at.y);
        for (const city::Slot& slot : city::SLOTS) EXPECT_GE(slot.distance(at), slot.side / 2 + 1);
        for (const city::Road& road : city::ROADS) EXPECT_GE(road.distance(at), 1.4);
        EXPECT_GT(geometry::segment_distance(at, {26, 26}, {40, 40}), 1.8);
        const double out = city::outside_wall(at);
        // outside_wall() is negative within the city. No tree may stand in the band from 1.2 cells
        // inside the wall line to 4.2 cells outside it.
        EXPECT_TRUE(out <= -1.2 || out >= 4.2) << out;
        // The middle stays free: a square of 4.4 cells to each side of (13, 13).
        EXPECT_FALSE(at.x > 8.6 && at.x < 17.4 && at.y > 8.6 && at.y < 17.4);
    }
}

TEST(city_layout, trees_stand_in_the_city_and_in_groves_around_it) {
    std::vector<Vec2> inside, outside;
    for (const Vec2 at : places(plan().trees)) (city::outside_wall(at) < 0 ? inside : outside).push_back(at);
    EXPECT_GE(inside.size(), 10u);
    const auto lonely = std::ranges::count_if(outside, [&](Vec2 tree) {
        return std::ranges::none_of(outside,
                                    [&](Vec2 other) { return other != tree && other.distance(tree) < 2.2; });
    });
    // Fewer than one in five trees outside may lack a neighbour within 2.2 cells. The tree itself
    // is skipped by comparing positions.
    EXPECT_LT(lonely * 5, std::ssize(outside));
}

TEST(city_layout, decor_keeps_its_distance_and_gives_way_when_it_has_no_picture) {
    const auto all = places(plan().decor);
    for (std::size_t i = 0; i < all.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) EXPECT_GE(all[i].distance(all[j]), 1.05);
    EXPECT_TRUE(std::ranges::count(all, Vec2{9.3, 9.3}));

    // Without the "d_" pictures no decor is planned, and it must not go on blocking room: there
    // have to be at least as many trees as before.
    const CityPlan bare = plan(Race::humans, [](const std::string& name) { return !name.starts_with("d_"); });
    EXPECT_TRUE(bare.decor.empty());
    EXPECT_GE(bare.trees.size(), plan().trees.size());
}

TEST(city_layout, the_wall_is_open_only_at_the_gate) {
    const CityPlan city = plan();
    EXPECT_EQ(city.walls.size(), 50u);
    EXPECT_EQ(std::ranges::count_if(city.walls, [](const auto& piece) { return piece.guard.has_value(); }),
              24);
    EXPECT_EQ(city.towers.size(), 17u);
    // The gap is a circle of 2.6 cells around the gate that neither wall pieces nor towers may
    // enter.
    for (const CityPlan::WallPiece& piece : city.walls) EXPECT_GT(piece.at.distance(city::GATE), 2.6);
    for (const Vec2 tower : city.towers) EXPECT_GT(tower.distance(city::GATE), 2.6);
}

TEST(city_layout, the_moat_runs_all_the_way_round) {
    const auto line = city::moat_line();
    // The line has to end on its first point, or the moat would show a gap.
    EXPECT_EQ(line.front(), line.back());
    EXPECT_NEAR(geometry::length(line), 8700.99, 0.01);
}

TEST(city_layout, people_walk_in_groups) {
    const CityPlan city = plan();
    EXPECT_EQ(city.walkers.size(), 22u);
    EXPECT_EQ(city.crowd.size(), 15u);
    EXPECT_DOUBLE_EQ(city.walkers[1].k, city.walkers[0].k + 0.014);
    // The way is a loop from 0 to 1: 0.01 - 0.02 × 1 falls below zero and wraps to 0.99, so
    // somebody walking backwards comes in again at the far end.
    EXPECT_DOUBLE_EQ(city::along(0.01, -0.02, 1), 0.99);
}

TEST(city_camera, never_leaves_the_city) {
    const Camera start = city::first_look();
    EXPECT_EQ(start.position, (Vec2{0, 782}));
    EXPECT_EQ(start.zoom, 0.56);
    EXPECT_EQ(*start.limits, (Rect{-2432, -640, 2432, 2304}));

    EXPECT_EQ(city::zoomed(start, 10).zoom, 1.3);
    EXPECT_EQ(city::zoomed(start, 0.1).zoom, 0.38);
    // Pulls far beyond any edge stop at fixed positions inside the limits. An ordinary drag is
    // divided by the zoom, 56 / 0.56 = 100, and the camera goes against the finger.
    EXPECT_EQ(city::dragged(start, {0, -9999}).position, (Vec2{0, 1600}));
    EXPECT_EQ(city::dragged(start, {9999, 9999}).position, (Vec2{-1364, 128}));
    EXPECT_DOUBLE_EQ(city::dragged(start, {56, 0}).position.x, -100);
}

}  // namespace
