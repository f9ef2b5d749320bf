/*
 * Checks how rivers and ridges steer ways across the map: routes that bend to bridges, the
 * crossings on a leg, the room kept around bridges, distances to water, and the cell masks. Most
 * tests build Water from straight lines whose results can be worked out by hand. One takes a
 * generated kingdom instead and compares the answers with a plain walk over every segment.
 */
#include "kingdom/water.h"

#include <fmt/core.h>
#include <gtest/gtest.h>

#include "kingdom/kingdom.h"
#include "tests/kingdom/tables.h"

namespace {

/// A river from top to bottom, with bridges.
WaterLine river(double x, std::vector<double> bridges_y) {
    // The ends lie far beyond the points used in the tests. A deck reaches Water::BANK to either
    // side of the line.
    WaterLine line{.points = {{x, -200}, {x, 200}}};
    for (const double y : bridges_y)
        line.bridges.push_back({.p = {x, y}, .a = {x - Water::BANK, y}, .b = {x + Water::BANK, y}});
    return line;
}

double way_length(std::vector<WaterLine> lines, Vec2 from, Vec2 to) {
    return geometry::length(Water(lines).route(from, to));
}

TEST(Water, leads_over_bridges) {
    EXPECT_NEAR(way_length({river(50, {50})}, {40, 20}, {60, 20}), 65.80, 0.005);
    // The nearer bridge wins. From x 40 to the deck at 48.2 is 8.2 across and 10 up, the deck is
    // 3.6 long, and the far side mirrors the first: about 29.46. By the bridge at 50 alone it is
    // 30 down, which gives the 65.80 above.
    EXPECT_NEAR(way_length({river(50, {50, 10})}, {40, 20}, {60, 20}), 2 * std::hypot(8.2, 10) + 3.6, 1e-9);
    EXPECT_EQ(way_length({river(50, {50})}, {40, 20}, {45, 20}), 5) << "nothing lies between";
    EXPECT_EQ(way_length({river(50, {})}, {40, 20}, {60, 20}), 20) << "no bridge: straight through";
    const Water two(std::vector{river(50, {50}), river(70, {50})});
    // Start, both ends of each of the two decks, and goal.
    EXPECT_EQ(two.route({40, 50}, {80, 40}).size(), 6u);
}

TEST(Water, tells_what_a_leg_crosses) {
    const WaterLine bent{.points = {{30, -200}, {30, 10}, {30, 200}}, .ridge = true};
    const Water water(std::vector{river(50, {10, 60}), bent});
    // Writes each crossing as line number, rounded place and a star if it is on a bridge, in the
    // order in which the leg meets them.
    const auto told = [&](Vec2 from, Vec2 to) {
        std::string text;
        for (const auto& [at, line, bridge] : water.crossings(from, to))
            text += fmt::format("{} at {:.0f},{:.0f}{} ", line, at.x, at.y, bridge ? "*" : "");
        return text;
    };
    EXPECT_EQ(told({0, 10}, {90, 10}), "1 at 30,10 0 at 50,10* ") << "a corner counts once";
    // At 10.9 the leg is 0.9 from the middle of the bridge and still on the deck; at 11.1 it is
    // off, though both print as 11.
    EXPECT_EQ(told({90, 10.9}, {0, 10.9}), "0 at 50,11* 1 at 30,11 ");
    EXPECT_EQ(told({90, 11.1}, {40, 11.1}), "0 at 50,11 ") << "beside the deck";
    EXPECT_EQ(told({31, 0}, {49, 0}), "");
    EXPECT_EQ(water.crossings({40, 60}, {60, 60}).at(0).bridge->p, (Vec2{50, 60}));
}

TEST(Water, keeps_approaches_clear) {
    const Water water(std::vector{river(50, {50})});
    // A thing of radius 1.5 needs 3.75 to the bridge's axis, which counts as running 3.5 beyond
    // each end of the deck.
    EXPECT_TRUE(water.bridge_ok({50, 53.75}, 1.5));
    EXPECT_FALSE(water.bridge_ok({50, 53.74}, 1.5));
    EXPECT_TRUE(water.bridge_ok({50 + Water::BANK + 3.5 + 3.75, 50}, 1.5));
    EXPECT_FALSE(water.bridge_ok({50 + Water::BANK + 3.5 + 3.74, 50}, 1.5));
    EXPECT_EQ(water.bridge_dist({50, 60}), 10);
    EXPECT_EQ(Water(std::vector{river(50, {})}).bridge_dist({50, 60}), Water::NONE);
}

TEST(Water, finds_the_same_as_looking_at_every_line) {
    const Kingdom kingdom(11, 240, 2);
    const auto lines = kingdom.terrain().lines();
    const auto each_segment = [lines](auto look) {
        for (const WaterLine& line : lines)
            for (std::size_t i = 1; i < line.points.size(); ++i) look(line.points[i - 1], line.points[i]);
    };
    const Water& water = kingdom.terrain().water();
    for (int i = 0; i < 400; ++i) {
        // The factors scatter the points over the map, the same in every run: i = 7 puts p at (19,
        // 227).
        const Vec2 p{1.0 * (i * 37 % 240), 1.0 * (i * 101 % 240)},
            q{1.0 * (i * 53 % 240), 1.0 * (i * 71 % 240)};
        double nearest = Water::NONE;
        std::size_t crossings = 0;
        each_segment([&](Vec2 a, Vec2 b) {
            nearest = std::min(nearest, geometry::segment_distance(p, a, b));
            crossings += geometry::crossing(p, q, a, b).has_value();
        });
        EXPECT_DOUBLE_EQ(water.river_dist(p), nearest);
        // The second argument caps the answer, so anything farther away than 5 gives 5.
        EXPECT_DOUBLE_EQ(water.river_dist(p, 5), std::min(nearest, 5.0));
        EXPECT_EQ(water.crosses(p, q), crossings > 0);
        EXPECT_EQ(water.crossings(p, q).size(), crossings);
    }
}

TEST(Water, masks_banks_and_opens_bridges) {
    // A ridge runs beneath the bridge, lengthwise.
    const WaterLine ridge{.points = {{40, 50}, {60, 50}}, .ridge = true};
    // 101 by 101 covers the coordinates 0 to 100; cells lie row by row.
    const WaterMask mask = water::water_mask(std::vector{river(50, {50}), ridge}, 101, 101);
    const auto at = [](const std::vector<std::uint8_t>& cells, int x, int y) {
        return int{cells.at(y * 101 + x)};
    };
    for (const int x : {49, 50, 51}) {
        EXPECT_EQ(at(mask.solid, x, 20), 1);
        EXPECT_EQ(at(mask.solid, x, 50), 0) << "the deck is open";
    }
    // The bank reaches 1.8 from the river's line, so 49 is solid and 48 is not.
    EXPECT_EQ(at(mask.solid, 48, 20), 0);
    EXPECT_EQ(at(mask.solid, 42, 50), 1) << "the ridge beside the bridge is not";
    // Cells 45 and 55 lie 3.2 beyond the ends of the deck, on the approaches that are to be kept
    // free.
    EXPECT_EQ(at(mask.keep, 45, 51), 1);
    EXPECT_EQ(at(mask.keep, 55, 49), 1);
    EXPECT_EQ(at(mask.keep, 50, 52), 0);
}

}  // namespace
