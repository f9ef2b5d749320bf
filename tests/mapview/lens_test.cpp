/*
 * Checks the limits of the map's camera: how far it zooms out, which level of detail belongs to a
 * zoom, and where its centre may go. The wanted numbers follow from the land's size, at 48 units a
 * cell, and from the screen.
 */
#include "mapview/lens.h"

#include <gtest/gtest.h>

namespace {

constexpr Vec2 SCREEN{1600, 900}, LONG_SCREEN{2000, 900};

constexpr MapLens lens(int cells, Vec2 screen = SCREEN, bool is_big = false) {
    return {Vec2{48.0, 48.0} * cells, screen, is_big};
}

TEST(MapLens, the_levels_begin_where_the_land_still_fills_the_screen) {
    struct Case {
        MapLens lens;
        double farthest, land_from;
    };
    // 120 cells are 5760 units, and 1600 / 5760 = 0.278 fills the width. For 240 cells that would
    // be 0.139, but 0.15 is the least. The big map is fitted by height: 900 / 57600 = 0.0156.
    for (const Case& c : {Case{lens(120), 0.278, 0.364}, Case{lens(120, LONG_SCREEN), 0.347, 0.399},
                          Case{lens(240), 0.15, 0.27}, Case{lens(1200, SCREEN, true), 0.0156, 0.12}}) {
        EXPECT_NEAR(c.lens.min_zoom(), c.farthest, 0.0005);
        EXPECT_EQ(c.lens.level(0.7), 0);
        EXPECT_EQ(c.lens.level(0.69), 1);
        EXPECT_EQ(c.lens.level(c.land_from + 0.001), 1);
        EXPECT_EQ(c.lens.level(c.land_from - 0.001), 2);
        for (const int level : {0, 1, 2}) EXPECT_EQ(c.lens.level(c.lens.level_zoom(level)), level);
    }
}

TEST(MapLens, the_camera_leaves_the_land_by_the_room_of_the_hud) {
    const auto held = [](Vec2 at, double zoom, bool pad) {
        return lens(120).clamped({.position = at, .zoom = zoom, .offset = {}, .limits = {}}, pad).position;
    };
    const Vec2 low = held({-1e9, -1e9}, 0.6, true), high = held({1e9, 1e9}, 0.6, true);
    // Half the screen is 1333 by 750 units at zoom 0.6. The centre may go 550 and 417 units nearer
    // to the edge than that, which is 330 and 250 pixels.
    EXPECT_EQ(low.rounded(), (Vec2{783, 333}));
    EXPECT_EQ(high.rounded(), (Vec2{4627, 5243}));
    // The whole land ends at the edges of the screen.
    const double farthest = lens(120).min_zoom();
    EXPECT_NEAR(held({-1e9, 0}, farthest, false).x, 2880, 1e-6);
    EXPECT_NEAR(held({0, -1e9}, farthest, false).y, 450 / farthest, 1e-6);
    // What is narrower than the screen lies in its middle.
    const MapLens kingdom = lens(1200, SCREEN, true);
    // The zoom stops at 0.0156, where the land is 900 pixels wide on a screen of 1600, so x is
    // half of 57600.
    EXPECT_NEAR(kingdom.zoomed({.zoom = 0.2}, 0.001).position.x, 28800, 1e-6);
}

}  // namespace
