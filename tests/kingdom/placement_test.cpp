/*
 * Probes from both sides of a limit whether an object may stand at a spot: beside other pictures,
 * at the map's edge, near water and bridges, and by forest or land out of reach. A placement goes
 * by the terrain, the objects and the places given to take, and a city put into objects after it
 * was made is seen as well. Where a limit is a sum of table values, 1e-9 is added on the allowed
 * side to make up for rounding.
 */
#include "kingdom/placement.h"

#include <gtest/gtest.h>

#include "content/world.h"
#include "kingdom/obstacles.h"
#include "tests/kingdom/tables.h"

namespace {

const Footprint& footprint() { return data().world.footprint; }
double half(ObjectKind kind) { return *footprint().half[kind]; }

class PlacementTest : public testing::Test {
  protected:
    const Bridge bridge{.p = {100, 100}, .a = {98.2, 100}, .b = {101.8, 100}};
    // The one river runs straight down at x = 100, so the distance to water is simply the
    // difference in x.
    const Terrain terrain{240, {{.points = {{100, 0}, {100, 240}}, .bridges = {bridge}}}, {}};
    MapObjects objects;
    Placement placement{terrain, objects};
};

TEST_F(PlacementTest, keeps_pictures_apart) {
    const Rect camp = Placement::pic_rect(ObjectKind::camp, {150, 150});
    const double side = half(ObjectKind::camp) + half(ObjectKind::player) + footprint().gap;
    placement.take(ObjectKind::player, {150, 150});
    EXPECT_TRUE(placement.spot_ok(ObjectKind::camp, {150 + side + 1e-9, 150}));
    EXPECT_FALSE(placement.spot_ok(ObjectKind::camp, {150 + side - 0.01, 150}));

    MapObject city;
    city.id = "p_a";
    city.kind = ObjectKind::player;
    city.x = city.y = 200;
    objects.put(city);
    EXPECT_TRUE(placement.spot_ok(ObjectKind::camp, {200, 200 - side - 1e-9}));
    EXPECT_FALSE(placement.spot_ok(ObjectKind::camp, {200, 200 - side + 0.01}));
    // leave_out changes the placement it is called on, so each way of leaving out gets its own
    // copy.
    Placement for_move = placement, among_objects = placement;
    for_move.leave_out("p_a");
    EXPECT_TRUE(for_move.spot_ok(ObjectKind::player, {200, 200}));
    among_objects.leave_out(ObjectKind::player);
    EXPECT_TRUE(among_objects.spot_ok(ObjectKind::player, {200, 200}));
    EXPECT_EQ(camp.center().x, 150);
}

TEST_F(PlacementTest, keeps_to_the_map) {
    const double h = half(ObjectKind::node);
    // The margin is 2 at the left but 3 at the bottom.
    EXPECT_TRUE(placement.spot_ok(ObjectKind::node, {h + 2, 60}));
    EXPECT_FALSE(placement.spot_ok(ObjectKind::node, {h + 1.99, 60}));
    EXPECT_TRUE(placement.spot_ok(ObjectKind::node, {60, 240 - h - 3}));
    EXPECT_FALSE(placement.spot_ok(ObjectKind::node, {60, 240 - h - 2.99}));
}

TEST_F(PlacementTest, keeps_off_water_and_bridges) {
    // 1.4143 is just over the square root of 2, so this is the distance from the picture's middle
    // to its corner: the picture stays dry whatever the direction of the river.
    const double dry = half(ObjectKind::camp) * 1.4143 + footprint().water;
    EXPECT_TRUE(placement.spot_ok(ObjectKind::camp, {100 + dry + 1e-9, 30}));
    EXPECT_FALSE(placement.spot_ok(ObjectKind::camp, {100 + dry - 0.01, 30}));
    // The limit is measured from a point 3.5 cells beyond the bridge's end, by the larger of the
    // object's radius and the distance to its picture's corner.
    const double off_bridge =
        std::max(obstacles::nav_r(ObjectKind::camp), half(ObjectKind::camp) * 1.4143) + 2.25;
    const Vec2 end = {101.8 + 3.5, 100};
    EXPECT_TRUE(placement.spot_ok(ObjectKind::camp, end + Vec2{off_bridge + 1e-9, 0}));
    EXPECT_FALSE(placement.spot_ok(ObjectKind::camp, end + Vec2{off_bridge - 0.01, 0}));
    EXPECT_TRUE(placement.spot_ok(ObjectKind::roam, end)) << "bands block nobody";
}

TEST_F(PlacementTest, keeps_to_open_land) {
    FieldMask field{.width = 241, .decor = std::vector<std::uint8_t>(241 * 241), .keep = 1};
    field.reach.assign(field.decor.size(), 1);
    field.decor[50 * 241 + 60] = FieldMask::FOREST;
    field.reach[90 * 241 + 20] = 0;
    const Placement open(terrain, objects, &field);
    const double reach = half(ObjectKind::node) + 1;
    // The forest cell at 60 fills the span up to 61, which the node's half plus 1 must not enter.
    EXPECT_TRUE(open.spot_ok(ObjectKind::node, {61 + reach, 50}));
    EXPECT_FALSE(open.spot_ok(ObjectKind::node, {60.9 + reach, 50}));
    EXPECT_FALSE(open.spot_ok(ObjectKind::node, {20, 90}));
    const double dry = half(ObjectKind::camp) * 1.4143 + Water::BANK + 1;
    EXPECT_TRUE(open.spot_ok(ObjectKind::camp, {100 + dry + 1e-9, 30}));
    EXPECT_FALSE(open.spot_ok(ObjectKind::camp, {100 + dry - 0.01, 30})) << "banks are wider";
    const double near = half(ObjectKind::boss) * 1.4143 + footprint().water;
    EXPECT_TRUE(open.spot_ok(ObjectKind::boss, {100 + near + 1e-9, 30})) << "but not for behemoths";
}

TEST(FieldMask, asks_whole_cells) {
    FieldMask field{.width = 20, .decor = std::vector<std::uint8_t>(400)};
    field.decor[5 * 20 + 12] = FieldMask::SWAMP;
    EXPECT_FALSE(field.is_field({12.9, 5.9}));
    EXPECT_TRUE(field.is_field({13, 5}));
    // Land beyond the map counts as field.
    EXPECT_TRUE(field.is_field({-0.5, 5}));
    EXPECT_FALSE(field.rect_field({10, 4, 12, 5})) << "edges count";
    // Right and bottom are rounded up: 11.1 becomes 12 and 4.1 becomes 5, which is the swamp's
    // cell.
    EXPECT_FALSE(field.rect_field({10, 4, 11.1, 4.1}));
    EXPECT_TRUE(field.rect_field({10, 4, 11, 6}));
    EXPECT_TRUE(field.rect_field({13, -5, 99, 99}));
}

}  // namespace
