/*
 * Records drawing calls into an Item, renders it to a Picture and compares chosen pixels with the
 * colours expected there. Most tests are tables: a Case names a drawing, records it and lists its
 * probes, and check() runs the cases one after another, each on a fresh item. The probes sit just
 * inside and just outside the edges, so an edge that is off by a pixel or two is noticed. The last
 * two tests compare exactly instead of nearly.
 */
#include <functional>
#include <numbers>

#include "engine/item.h"
#include "tests/engine/stage.h"

namespace {

// What a pixel holds where nothing was drawn.
constexpr Pixel NOTHING{};

// A pixel to look at. Pixel 10 covers the stretch from 10 to 11, so its middle lies at 10.5.
struct Probe {
    int x, y;
    Pixel colour;
};

// The drawing may refer to local variables of the test, as check() runs it before the test goes
// on.
struct Case {
    const char* name;
    std::function<void(Item&)> draw;
    std::vector<Probe> probes;
};

// A wrong pixel is reported with the name of its case and the rest are still checked.
void check(const std::vector<Case>& cases) {
    for (const Case& c : cases) {
        Item item;
        c.draw(item);
        const Picture picture = drawn(item);
        for (const Probe& p : c.probes)
            EXPECT_TRUE(near(picture.at(p.x, p.y), p.colour)) << c.name << " at " << p.x << ", " << p.y;
    }
}

constexpr double PI = std::numbers::pi;

}  // namespace

TEST(Drawing, shapes) {
    const Pixel red = RED.pixel(), green = GREEN.pixel(), blue = BLUE.pixel();
    const std::vector<Vec2> corner{{10, 10}, {50, 10}, {50, 50}};
    // The notch at (30, 30) makes it concave. The point (40, 30) lies in the notch and has to stay
    // empty.
    const std::vector<Vec2> arrow{{10, 10}, {50, 10}, {30, 30}, {50, 50}, {10, 50}};
    const std::vector<Colour> three{RED, GREEN, BLUE};
    check({
        {"line",
         [](Item& i) {
             // Six wide around y = 20 covers 17 to 23. The line stops at its end point, so x = 52
             // is empty.
             i.draw_line({10, 20}, {50, 20}, RED, 6);
         },
         {{11, 17, red}, {49, 22, red}, {30, 24, NOTHING}, {52, 20, NOTHING}}},
        {"thinnest line",
         [](Item& i) {
             // Centred on the middle of row 20, a line one pixel wide fills that row and leaves
             // its neighbours empty.
             i.draw_line({10, 20.5}, {50, 20.5}, RED);
         },
         {{30, 20, red}, {30, 19, NOTHING}, {30, 21, NOTHING}}},
        {"thinnest line of an enlarged drawing",
         [](Item& i) {
             // Enlarged ten times, y = 2 becomes 20 + 0.5. Without a given width the line stays
             // one pixel wide instead of growing to ten.
             i.draw_set_transform({0, 0.5}, 0, {10, 10});
             i.draw_line({1, 2}, {5, 2}, RED);
         },
         {{30, 20, red}, {30, 18, NOTHING}, {30, 22, NOTHING}}},
        {"smooth line",
         [](Item& i) {
             // Covers 18.5 to 22.5, so row 22 is half covered and gets half the opacity, 128.
             i.draw_line({10, 20.5}, {50, 20.5}, RED, 4, true);
         },
         {{30, 20, red}, {30, 22, {255, 0, 0, 128}}, {30, 24, NOTHING}}},
        {"dashed line",
         [](Item& i) {
             // Dashes of 10 and gaps of 10: drawn from 10 to 20 and from 30 to 40, empty in
             // between and after.
             i.draw_dashed_line({10, 20}, {50, 20}, RED, 6, 10);
         },
         {{15, 20, red}, {25, 20, NOTHING}, {35, 20, red}, {45, 20, NOTHING}}},
        {"polyline",
         [&](Item& i) { i.draw_polyline(corner, RED, 8); },
         {{20, 10, red}, {53, 7, red}, {50, 40, red}, {40, 20, NOTHING}}},
        {"disc",
         [](Item& i) {
             // (43, 43) is 19.1 away from the centre and inside, (46, 46) is 23.3 away and
             // outside.
             i.draw_circle({30, 30}, 20, RED);
         },
         {{30, 30, red}, {12, 30, red}, {43, 43, red}, {46, 46, NOTHING}}},
        {"ring",
         [](Item& i) {
             // The width of 4 lies half on each side of the radius: the ring reaches from 18 to
             // 22.
             i.draw_ring({30, 30}, 20, RED, 4);
         },
         {{30, 30, NOTHING}, {10, 30, red}, {30, 49, red}, {30, 53, NOTHING}}},
        {"arc",
         [](Item& i) {
             // y grows downwards, so the angles from PI to 2 * PI make the upper half.
             i.draw_arc({30, 30}, 20, PI, 2 * PI, 20, RED, 4);
         },
         {{30, 10, red}, {10, 28, red}, {30, 50, NOTHING}}},
        {"rectangle",
         [](Item& i) {
             // The rectangle is given by left, top, right and bottom. Pixels 30 and 40 no longer
             // belong to it.
             i.draw_rect({10, 20, 30, 40}, RED);
         },
         {{10, 20, red}, {29, 39, red}, {30, 39, NOTHING}, {29, 19, NOTHING}}},
        {"outline",
         [](Item& i) {
             // The outline lies on the edge, one pixel inside and one outside: on the left from 9
             // to 11.
             i.draw_rect_outline({10, 20, 30, 40}, RED, 2);
         },
         {{9, 19, red}, {20, 20, red}, {30, 40, red}, {20, 30, NOTHING}, {8, 30, NOTHING}}},
        {"concave polygon",
         [&](Item& i) { i.draw_colored_polygon(arrow, RED); },
         {{12, 30, red}, {40, 12, red}, {40, 47, red}, {40, 30, NOTHING}}},
        {"triangles",
         [&](Item& i) { i.draw_triangles(corner, three); },
         {{11, 10, {245, 6, 3, 255}}, {49, 11, {3, 242, 10, 255}}, {20, 40, NOTHING}}},
        {"no triangles",
         [](Item& i) {
             i.draw_rect({0, 0, 9, 9}, RED);
             // An empty list adds nothing and must not spoil what was recorded before it.
             i.draw_triangles({}, {});
         },
         {{4, 4, red}}},
        {"order of calls",
         [](Item& i) {
             // Three different kinds of call: the order in which they were made decides what lies
             // above, not their kind.
             i.draw_rect({0, 0, 30, 30}, RED);
             i.draw_circle({15, 15}, 9, GREEN);
             i.draw_rect({14, 0, 16, 30}, BLUE);
         },
         {{2, 2, red}, {9, 15, green}, {15, 15, blue}}},
        {"transforms",
         [](Item& i) {
             // Scaled first, then turned: 10 x 10 becomes 20 x 10 and then stands upright, from 10
             // to 20 across and from 20 to 40 down. Without the turn (22, 22) would be red.
             i.draw_set_transform({20, 20}, PI / 2, {2, 1});
             i.draw_rect({0, 0, 10, 10}, RED);
             // Replaces the transform before it instead of adding to it, so the green square lies
             // at the origin.
             i.draw_set_transform({0, 0});
             i.draw_rect({0, 0, 5, 5}, GREEN);
         },
         {{12, 38, red}, {22, 22, NOTHING}, {4, 4, green}}},
    });
}

TEST(Drawing, boxes) {
    // The border lies inside the area: on the left from 10 to 14. The radius of 10 cuts off the
    // corner pixel, which is 13.4 away from the corner's centre at (20, 20).
    const Box framed{.fill = BLUE, .border = RED, .radius = Box::Corners(10), .border_width = Sides(4)};
    // It has no fill, so the shadow must not show through the inside. At x = 52 the pixel's middle
    // is 2.5 beyond the edge, and 121 agrees with (1 - 2.5 / 8) squared times 255. At y = 51 the
    // shadow has ended.
    const Box shadowed{.border = RED, .border_width = Sides(2), .shadow = BLACK, .shadow_size = 8};
    // Only the upper corners are round and only the lower side has a border, from 36 to 40: so
    // (10, 39) is red while (10, 10) is empty.
    const Box barred{
        .fill = BLUE, .border = RED, .radius = Box::Corners(10, 10, 0, 0), .border_width = Sides(0, 0, 0, 4)};
    const Rect area{10, 10, 50, 40};
    const Pixel red = RED.pixel(), blue = BLUE.pixel();
    check({
        {"border and fill",
         [&](Item& i) { i.draw_box(area, framed); },
         {{30, 11, red}, {12, 25, red}, {30, 25, blue}, {18, 18, blue}, {10, 10, NOTHING}, {30, 8, NOTHING}}},
        {"shadow around an open box",
         [&](Item& i) { i.draw_box(area, shadowed); },
         {{30, 25, NOTHING}, {52, 25, {0, 0, 0, 121}}, {30, 51, NOTHING}}},
        {"a bar below",
         [&](Item& i) { i.draw_box(area, barred); },
         {{30, 38, red}, {30, 12, blue}, {10, 39, red}, {10, 10, NOTHING}}},
    });
}

TEST(Drawing, textures) {
    const Texture texture(quarters());
    const Pixel red = RED.pixel(), green = GREEN.pixel(), blue = BLUE.pixel(), white = WHITE.pixel();
    // The texture's corners go to the points of the diamond in turn: red at the top, green on the
    // right, white at the bottom, blue on the left.
    const std::vector<Vec2> diamond{{32, 0}, {64, 32}, {32, 64}, {0, 32}},
        uvs{{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    check({
        {"stretched",
         [&](Item& i) {
             i.draw_texture_rect(texture, {0, 0, 40, 40});
         },
         {{4, 4, red}, {36, 4, green}, {4, 36, blue}, {41, 4, NOTHING}}},
        {"mirrored",
         [&](Item& i) {
             // The left edge is greater than the right one, which turns the picture around.
             i.draw_texture_rect(texture, {40, 0, 0, 40});
         },
         {{4, 4, green}, {36, 4, red}, {4, 36, white}}},
        {"tiled",
         [&](Item& i) {
             // Tiles keep the texture's own size and repeat after 4 pixels: x = 3 is green, x = 4
             // red again. The last ones are cut off where the rectangle ends.
             i.draw_texture_rect(texture, {0, 0, 10, 6}, true);
         },
         {{0, 0, red}, {3, 0, green}, {4, 0, red}, {8, 4, red}, {9, 5, red}, {0, 3, blue}}},
        {"a part",
         [&](Item& i) {
             // The part is given in pixels of the texture, from 2 to 4 across: its right half,
             // green above white.
             i.draw_texture_part(texture, {0, 0, 40, 40}, {2, 0, 4, 4});
         },
         {{10, 4, green}, {36, 4, green}, {36, 36, white}}},
        {"nine-patch",
         [&](Item& i) {
             // The two middle pixels are stretched over 38. Without blending, the colours change
             // sharply at the half, so the probes find pure ones.
             i.set_filter(Item::Filter::NEAREST);
             i.draw_nine_patch(texture, {0, 0, 40, 30}, Sides(1));
         },
         {{0, 0, red}, {10, 10, red}, {30, 10, green}, {10, 29, blue}, {39, 29, white}}},
        {"polygon",
         [&](Item& i) { i.draw_textured_polygon(diamond, uvs, texture); },
         {{32, 8, red}, {56, 32, green}, {8, 32, blue}, {2, 2, NOTHING}}},
        {"tinted",
         [&](Item& i) {
             // The tint multiplies each channel: 255 * 0.5 gives 128 for red and for the opacity.
             i.draw_texture_rect(texture, {0, 0, 40, 40}, false, {0.5F, 1, 1, 0.5F});
         },
         {{4, 4, {128, 0, 0, 128}}}},
        {"absent",
         [&](Item& i) {
             i.draw_rect({0, 0, 9, 9}, RED);
             // An empty texture draws nothing, not even a plain rectangle, and the calls around it
             // keep their places.
             i.draw_texture_rect({}, {0, 0, 40, 40});
             i.draw_rect({4, 0, 9, 9}, GREEN);
         },
         {{2, 2, red}, {6, 6, green}, {20, 20, NOTHING}}},
    });
}

// Only a few pixels are left for the long middle of a button: its rim has to stay as sharp as beside it.
TEST(Drawing, a_nine_patch_is_as_sharp_in_its_middle_as_in_its_corners) {
    Picture button(96, 64, BLUE.pixel());
    button.fill(0, 0, 96, 2, RED.pixel());
    Item item;
    // The sides take 56 of the 60 pixels, so 40 columns of the texture are squeezed into 4. That
    // must not soften the texture downwards as well, or the rim, two rows high, would run into the
    // blue.
    item.draw_nine_patch(Texture(button), {0, 0, 60, 60}, Sides(28, 22));
    const Picture picture = drawn(item);
    // Compares each column exactly: near() could let a slight blur pass.
    for (int x = 0; x < 60; ++x) {
        EXPECT_EQ(picture.at(x, 1), RED.pixel()) << x;
        EXPECT_EQ(picture.at(x, 2), BLUE.pixel()) << x;
    }
}

// More textures than one batch holds, each in turn above the last.
TEST(Drawing, many_textures_keep_the_order_of_the_calls) {
    Item item;
    for (int i = 0; i < 30; ++i) {
        const auto shade = static_cast<std::uint8_t>(i * 8);
        const int side = i % 3 == 0 ? 600 : 20;  // Some on sheets of their own.
        // The texture is destroyed at the end of this statement, long before the item is drawn, so
        // the item has to keep what it needs. Each rectangle starts 2 pixels further right and
        // ends at 64 like the rest, so a strip of each stays visible.
        item.draw_texture_rect(Texture(Picture(side, side, {shade, 0, 0, 255})), {i * 2.0, 0, 64, 64});
        // Mixes plain rectangles in between the textures. The next texture covers this one, too,
        // except for its strip.
        item.draw_rect({i * 2.0, 32, 64, 64}, {0, static_cast<float>(i) * 8 / 255, 0, 1});
    }
    const Picture picture = drawn(item);
    for (int i = 0; i < 30; ++i) {
        // Column i * 2 shows drawing i: for i = 5, column 10 holds 40. Any drawing out of turn
        // would change a strip.
        EXPECT_EQ(int{picture.at(i * 2, 9).r}, i * 8);
        EXPECT_EQ(int{picture.at(i * 2, 40).g}, i * 8);
    }
}
