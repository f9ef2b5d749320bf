/*
 * Checks the marks that tell whether stored data still belongs to a terrain. geography::of takes
 * them from one terrain and geo_ok compares them with another, either by the exact signature or,
 * when the marks also hold shape and values, with a small tolerance.
 */
#include "kingdom/geography.h"

#include <gtest/gtest.h>

#include "kingdom/kingdom.h"
#include "tests/kingdom/tables.h"

namespace {

WaterLine river_with_bridge() {
    return {.points = {{0, 0}, {10, 0}}, .bridges = {{.p = {5, 0}, .a = {5, 1.8}, .b = {5, -1.8}}}};
}

TEST(Geography, signs_lines_and_bridges) {
    // The fixed text guards the way of signing: if that changes, signatures stored earlier no
    // longer match.
    EXPECT_EQ(geography::geo_sig(Terrain(240, {river_with_bridge()}, {})),
              "dc1bd24b49d3ab6e6e9b8c4033f7a764");
}

TEST(Geography, fits_what_is_a_little_off) {
    const Terrain terrain(240, {river_with_bridge()}, {});
    const Geography marks = geography::of(terrain);
    // Each call changes a fresh river, so the cases do not add up.
    const auto fits = [&](auto change, Geography known) {
        WaterLine river = river_with_bridge();
        change(river);
        return geography::geo_ok(known, Terrain(240, {river}, {}));
    };
    const auto same = [](WaterLine&) {};
    const auto nudge = [](double by) { return [by](WaterLine& river) { river.points[1].x += by; }; };
    EXPECT_TRUE(fits(same, marks));
    // Coordinates may be off by 0.04 but not by 0.06. Another number of points, kind of bridge or
    // closed line is refused outright.
    EXPECT_TRUE(fits(nudge(0.04), marks));
    EXPECT_FALSE(fits(nudge(0.06), marks));
    EXPECT_FALSE(fits([](WaterLine& river) { river.points.push_back({20, 0}); }, marks));
    EXPECT_FALSE(fits([](WaterLine& river) { river.bridges[0].kind = GateKind::pass1; }, marks));
    EXPECT_FALSE(fits([](WaterLine& river) { river.closed = true; }, marks));

    // With the signature alone there is nothing to measure against, so even 0.04 is too much.
    Geography exact{.geo = marks.geo};
    EXPECT_TRUE(fits(same, exact));
    EXPECT_FALSE(fits(nudge(0.04), exact));
    Geography cut = marks;
    // Too few values are refused even for the very same terrain.
    cut.geo_v.resize(cut.geo_v.size() - 4);
    EXPECT_FALSE(fits(same, cut));
}

TEST(Geography, tells_kingdoms_apart) {
    const Kingdom one(1, 240, 2), two(2, 240, 2), old(1, 240, 1);
    const Geography marks = geography::of(one.terrain());
    EXPECT_TRUE(geography::geo_ok(marks, Kingdom(1, 240, 2).terrain()));
    EXPECT_FALSE(geography::geo_ok(marks, two.terrain()));
    EXPECT_FALSE(geography::geo_ok(marks, old.terrain()));
}

}  // namespace
