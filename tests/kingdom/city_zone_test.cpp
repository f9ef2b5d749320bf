/*
 * Checks how near things may come to a city, and how the repair functions move what stands too
 * near. The plain tests call the geometry directly: the gap between pictures, the reach of roaming
 * bands, the touching of walls. The Repair tests fill a MapObjects with put, run a repair that
 * changes it in place, then compare the returned ids with the positions read back.
 */
#include "kingdom/city_zone.h"

#include <gtest/gtest.h>

#include "content/game.h"
#include "kingdom/repair.h"
#include "kingdom/ring_map.h"
#include "tests/kingdom/tables.h"

namespace {

using namespace city_zone;

constexpr Vec2 CITY{100, 100};
constexpr std::array CITIES{CITY};

/// A cell to the right of the city whose object leaves that much space between the pictures.
Vec2 beside(ObjectKind kind, double gap) {
    // Positions are centres while the gap runs from edge to edge, so half the object's width is
    // added. A kind without an entry counts as having no width.
    const double side = data().game.kingdom.city_edge.obj[kind].value_or(0);
    return {city_rect(CITY).right + gap + side / 2, CITY.y};
}

TEST(CityZone, stays_free) {
    const double free = zone_free();
    EXPECT_TRUE(zone_ok(ObjectKind::camp, beside(ObjectKind::camp, free - 0.0009), CITIES));
    EXPECT_FALSE(zone_ok(ObjectKind::camp, beside(ObjectKind::camp, free - 0.01), CITIES));
    EXPECT_TRUE(zone_ok(ObjectKind::player, CITY, CITIES)) << "a city does not meet itself";
    EXPECT_FALSE(zone_ok(ObjectKind::player, CITY + Vec2{3, 0}, CITIES));
    EXPECT_TRUE(zone_ok(ObjectKind::camp, CITY, {}));
    const Vec2 band = beside(ObjectKind::roam, free + 2);
    // The gap is 2 wider than needed: a band that strays 1.9 keeps 0.1 to spare, one that strays
    // 2.1 comes 0.1 too near.
    EXPECT_TRUE(zone_ok(ObjectKind::roam, band, CITIES, 1.9));
    EXPECT_FALSE(zone_ok(ObjectKind::roam, band, CITIES, 2.1)) << "it comes too near on its way";
}

TEST(CityZone, bands_walk_as_far_as_water_and_cities_let_them) {
    const auto radius_beside_river = [](double distance) {
        const Water water(std::vector{WaterLine{.points = {{distance, -50}, {distance, 50}}}});
        return roam_radius({0, 0}, 3, water, {});
    };
    EXPECT_DOUBLE_EQ(radius_beside_river(3.1), 3);
    // The radius shrinks by a factor of 0.7 until it fits: 3 is too far for 2.9, so it becomes
    // 2.1. For 1.1 it takes three cuts, 3 * 0.343 = 1.029. At 1 even that is too far and the
    // result is 0, although a fourth cut would fit.
    EXPECT_DOUBLE_EQ(radius_beside_river(2.9), 2.1);
    EXPECT_DOUBLE_EQ(radius_beside_river(1.1), 3 * 0.343);
    EXPECT_DOUBLE_EQ(radius_beside_river(1), 0);
    const Water dry({});
    const double avoid = data().game.kingdom.city_avoid_r;
    EXPECT_DOUBLE_EQ(roam_radius({0, 0}, 3, dry, std::array{Vec2{3.01 + avoid, 0}}), 3);
    EXPECT_DOUBLE_EQ(roam_radius({0, 0}, 3, dry, std::array{Vec2{2.99 + avoid, 0}}), 2.1);
}

TEST(CityZone, finds_where_a_disc_touches_a_wall) {
    const std::array square{Vec2{0, 0}, Vec2{10, 0}, Vec2{10, 10}, Vec2{0, 10}};
    const auto touch = [&](Vec2 way, double most = 100) {
        return ray_touch(square, {5, 5}, way, 1, most).value_or(-1);
    };
    // The wall is 5 away and the disc has radius 1, so it touches at 4 from inside and at 6 from
    // outside. The farthest touch within the limit counts: 6 by default, 4 with a limit of 5, none
    // with 3.
    EXPECT_DOUBLE_EQ(touch({1, 0}), 6);
    EXPECT_DOUBLE_EQ(touch({2, 0}), 3) << "counted in steps";
    EXPECT_DOUBLE_EQ(touch({1, 0}, 5), 4) << "not yet through the wall";
    // 5 steps reach the corner (10, 10). One more unit of distance is sqrt(0.5) steps, as each
    // step is sqrt(2) long.
    EXPECT_NEAR(touch({1, 1}), 5 + std::sqrt(0.5), 1e-12) << "around the corner";
    EXPECT_DOUBLE_EQ(touch({1, 0}, 3), -1);
    EXPECT_DOUBLE_EQ(touch({0, 0}), -1);
    EXPECT_DOUBLE_EQ(poly_gap(square, {5, 5}), 0);
    EXPECT_DOUBLE_EQ(poly_gap(square, {13, 14}), 5);
}

TEST(CityZone, races_without_an_outline_have_that_of_the_humans) {
    const Rect picture{10, 20, 14, 30};
    for (const Race race : RACE_KEYS) {
        const auto base = city_base(race, picture);
        ASSERT_GE(base.size(), 3u);
        for (const Vec2 corner : base) EXPECT_TRUE(picture.grown(0.001).contains(corner));
        EXPECT_NEAR(city_base_mid(race, picture).x, 12, 0.5);
    }
}

class Repair : public testing::Test {
  protected:
    void put(const char* id, ObjectKind kind, Vec2 at) {
        MapObject object;
        object.id = id;
        object.kind = kind;
        object.x = at.x, object.y = at.y;
        objects.put(object);
    }
    // The id must have been put before, as the result of find is not checked.
    Vec2 at(const char* id) const { return objects.find(id)->at(); }

    MapObjects objects;
};

TEST_F(Repair, moves_what_stands_too_near_to_a_city) {
    const Terrain plain(240, {}, {});
    put("k1", ObjectKind::camp, {104, 100});
    put("k2", ObjectKind::camp, {104, 101});
    put("k3", ObjectKind::flag, {103, 100});
    put("k4", ObjectKind::node, {120, 100});
    // The id passed in the list, k2, is reported as pending and keeps its place, though it stands
    // as near as k1. The node at 20 cells is far enough away to be left out of both lists.
    const auto fix = repair::fix_city_zone(objects, plain, CITIES, std::array{Id("k2")}, {}, true);
    EXPECT_EQ(fix.moved, std::vector{Id("k1")});
    EXPECT_EQ(fix.pending, std::vector{Id("k2")});
    EXPECT_TRUE(fix.stuck.empty());
    EXPECT_TRUE(zone_ok(ObjectKind::camp, at("k1"), CITIES));
    EXPECT_GT(at("k1").x, 105) << "straight away from the city";
    EXPECT_EQ(at("k2"), (Vec2{104, 101}));
    EXPECT_EQ(at("k3"), (Vec2{103, 100})) << "flags may stand there";
}

TEST_F(Repair, moves_nothing_into_forest) {
    const Terrain plain(240, {}, {});
    // A map of side 240 has 241 grid points in a row, so a cell's column is its index modulo 241.
    // Reach is set everywhere, which leaves the forest as the mask's only reason to refuse a
    // place.
    FieldMask forest{.width = 241, .decor = std::vector<std::uint8_t>(241 * 241)};
    forest.reach.assign(forest.decor.size(), 1);
    for (std::size_t cell = 0; cell < forest.decor.size(); ++cell)
        if (cell % 241 > 104) forest.decor[cell] = FieldMask::FOREST;
    put("k1", ObjectKind::camp, {104, 100});
    repair::fix_city_zone(objects, {plain, &forest}, CITIES, {}, {}, true);
    EXPECT_LT(at("k1").x, 104) << "the forest is nearer";
    EXPECT_TRUE(zone_ok(ObjectKind::camp, at("k1"), CITIES));
}

TEST_F(Repair, moves_nothing_across_a_ring) {
    const Terrain rings = [] {
        RingTable table;
        table.throne = {.r = 10, .n = 60};
        table.venets = {.r = 14, .n = 60};
        table.ridge = {.r = 100, .n = 60};
        return ring_map::terrain(table, 1, 240);
    }();
    // Ring III is a lane too narrow for a camp, so no place is left for this one.
    put("k1", ObjectKind::camp, {132, 120});
    // The camp is 12 from the middle (120, 120), between the rings at 10 and 14, and the city is
    // 17 from it. A camp that finds no place is reported as stuck and left where it was.
    const auto fix = repair::fix_city_zone(objects, rings, std::array{Vec2{137, 120}}, {}, {}, true);
    EXPECT_EQ(fix.stuck, std::vector{Id("k1")});
    EXPECT_EQ(at("k1"), (Vec2{132, 120}));
}

TEST_F(Repair, clears_the_approaches_of_bridges) {
    const Bridge bridge{.p = {100, 100}, .a = {98.2, 100}, .b = {101.8, 100}};
    const Terrain terrain(240, {{.points = {{100, 0}, {100, 240}}, .bridges = {bridge}}}, {});
    put("k1", ObjectKind::camp, {105, 100});
    put("p_a", ObjectKind::player, {95, 100});
    put("k2", ObjectKind::roam, {104, 100});
    put("k3", ObjectKind::camp, {105, 110});
    // The camp k1 stands 3.2 from the bridge head at 101.8 and is moved. The player is just as
    // near to the other head and the band is nearer still, but neither is touched.
    EXPECT_EQ(repair::fix_bridges(objects, terrain), std::vector{Id("k1")});
    EXPECT_TRUE(terrain.water().bridge_ok(at("k1"), 1.5));
    EXPECT_GE(at("k1").distance(at("k3")), 4);
    EXPECT_LT(at("k1").distance({105, 100}), 8);
    EXPECT_EQ(at("p_a"), (Vec2{95, 100}));
    // A second run must find nothing to do, so the place chosen by the first one already satisfies
    // the rule.
    EXPECT_TRUE(repair::fix_bridges(objects, terrain).empty());
}

}  // namespace
