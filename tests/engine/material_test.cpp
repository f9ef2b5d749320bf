/*
 * Draws items with ready and hand-written shader programs and compares pixels, mostly within a
 * tolerance because the graphics card rounds. Parameters are set on the material, the material on
 * an item, and drawn() then runs the program. The tests of time and of batching need a layer on
 * the shared stage, where draw() takes the clock and cost() tells the number of draw calls.
 * Expected values are taken at pixel centres, half a pixel in from the corner.
 */
#include "engine/material.h"

#include "tests/engine/stage.h"

namespace {

constexpr Rect ALL{0, 0, 64, 64};

}  // namespace

TEST(Material, the_ready_ones_work_alone_and_together) {
    Item parent;
    parent.draw_rect(ALL, {0.2F, 0.2F, 0.2F, 1});
    Item face(&parent);
    // The chosen part of the picture is all red, so a colour other than red comes from the
    // material or the parent.
    face.draw_texture_part(Texture(quarters()), ALL, {0, 0, 2, 2});
    face.set_material(Material::circle());
    Picture picture = drawn(parent);
    EXPECT_TRUE(near(picture.at(32, 2), RED.pixel()));
    // The corner pixel lies about 33 from the middle, outside the radius of 32, so the parent's
    // 0.2 * 255 = 51 shows through.
    EXPECT_TRUE(near(picture.at(8, 8), {51, 51, 51, 255})) << "a part, too, is cut to its own rectangle";

    // The subtree's material works on top of the circle rather than in its place: red turns to 76
    // and the corner stays cut.
    parent.set_subtree_material(Material::grey());
    picture = drawn(parent);
    EXPECT_TRUE(near(picture.at(32, 2), {76, 76, 76, 255}));
    EXPECT_TRUE(near(picture.at(8, 8), {51, 51, 51, 255}));

    parent.set_subtree_material({});
    face.set_material(Material::additive());
    // Additive red on 51, 51, 51 is capped at 255 in the red channel and leaves the other two as
    // they were.
    EXPECT_TRUE(near(drawn(parent).at(8, 8), {255, 51, 51, 255}));
}

TEST(Material, copies_share_the_program_but_not_the_parameters) {
    const Material first(
        "uniform vec4 ink; uniform float share; vec4 fragment(vec4 colour, vec2 uv) {"
        "return mix(colour, ink, share); }");
    Material second = first.copy();
    // A plain C++ copy shares its parameters with the original, so setting them on a temporary
    // reaches the const first. copy() is what gives second its own set.
    Material(first).set("ink", GREEN);
    Material(first).set("share", 1);
    second.set("ink", BLUE);
    second.set("share", 0.5);
    Item left, right(&left);
    left.draw_rect({0, 0, 32, 64}, RED);
    right.draw_rect({32, 0, 64, 64}, RED);
    left.set_material(first);
    right.set_material(second);
    const Picture picture = drawn(left);
    EXPECT_EQ(picture.at(9, 9), GREEN.pixel());
    EXPECT_TRUE(near(picture.at(40, 9), {128, 0, 128, 255}));
}

TEST(Material, repeats_its_textures_or_draws_out_their_edge) {
    Item item;
    item.draw_rect(ALL, WHITE);
    for (const bool repeats : {true, false}) {
        Material material(
            "uniform sampler2D second; vec4 fragment(vec4 colour, vec2 uv) { return texture(second, uv * "
            "2.0); }");
        material.set("second", Texture(quarters()), repeats);
        item.set_material(material);
        // At x 40 the doubled coordinate is about 1.27. Repeated, it wraps to 0.27 in the red
        // quarter; otherwise it stays at the right edge, which is green at this height.
        EXPECT_TRUE(near(drawn(item).at(40, 8), repeats ? RED.pixel() : GREEN.pixel()));
    }
}

// What water, shadows, soil, flags and grading need.
TEST(Material, sees_its_picture_a_second_one_the_screen_the_world_and_the_time) {
    // Wraps an expression into a whole program, so each check below differs in that expression
    // alone.
    const auto with = [](const char* result, const Texture& second = {}) {
        Material material(
            std::string("uniform sampler2D second; vec4 fragment(vec4 colour, vec2 uv) { return ") + result +
            "; }");
        material.set("second", second);
        return material;
    };
    const Texture texture(quarters());
    Item parent;
    parent.draw_rect({0, 0, 32, 64}, {0, 0, 0.4F, 1});
    parent.draw_rect({32, 0, 64, 64}, {0, 0.4F, 0, 1});
    Item item(&parent);
    item.draw_texture_rect(texture, ALL);
    item.set_filter(Item::Filter::NEAREST);

    item.set_material(with("vec4(uv, 0.0, 1.0)"));
    // 16.5 / 64 and 48.5 / 64 of 255 give 66 and 193.
    EXPECT_TRUE(near(drawn(parent).at(16, 48), {66, 193, 0, 255}));
    item.set_material(with("picture(1.0 - uv)"));
    EXPECT_EQ(drawn(parent).at(9, 9), WHITE.pixel());
    EXPECT_EQ(drawn(parent).at(50, 50), RED.pixel());
    item.set_material(with("texture(second, uv * 2.0)", Texture(quarters())));
    EXPECT_TRUE(near(drawn(parent).at(24, 8), GREEN.pixel()));
    // Both coordinates come to about 1.27 and wrap to the red quarter, since textures repeat
    // unless told otherwise.
    EXPECT_TRUE(near(drawn(parent).at(40, 40), RED.pixel()));
    item.set_material(with("vec4(screen(vec2(0.0)).rgb * 2.0, 1.0)"));
    // The program reads what is already painted beneath it: 0.4 doubled is 0.8, or 204.
    EXPECT_TRUE(near(drawn(parent).at(9, 9), {0, 0, 204, 255}));
    EXPECT_TRUE(near(drawn(parent).at(40, 9), {0, 204, 0, 255}));
    item.set_material(with("vec4(world / 64.0, 0.0, 1.0)"));
    EXPECT_TRUE(near(drawn(parent).at(16, 48), {66, 193, 0, 255}));

    // A day after the start it still tells milliseconds apart, and waves go on smoothly.
    Item layer = stage().add_layer(1), waving(&layer);
    waving.set_material(with("vec4(vec3(fract(time * 100.0)), 1.0)"));
    waving.draw_rect(ALL, WHITE);
    // About 84830 seconds, where a 32-bit float moves in steps of 1/128 second. The expected 77 is
    // 0.3 * 255, the fraction of 700.3: the program has to see 7.003, with whole rounds of 1000 pi
    // taken off.
    stage().draw(3141.59265 * 27 + 7.003);
    EXPECT_TRUE(near(stage().picture().at(9, 9), {77, 77, 77, 255}, 12));
    waving.set_material(with("vec4(vec3(0.5 + 0.5 * sin(time * 5.0)), 1.0)"));
    // Exactly where a round ends. The sine of 5000 pi is 0 just like the sine of 0, so the wave
    // passes the turn without a jump at 0.5 * 255.
    stage().draw(1000 * 3.14159265358979);
    EXPECT_TRUE(near(stage().picture().at(9, 9), {128, 128, 128, 255}, 3));
}

TEST(Material, draws_many_pictures_at_once) {
    const Material turned("vec4 fragment(vec4 colour, vec2 uv) { return picture(1.0 - uv) * tint; }");
    Item layer = stage().add_layer(1);
    std::vector<Item> items;
    constexpr int COUNT = 20;
    for (int i = 0; i < COUNT; ++i) {
        Picture picture = quarters();
        // One pixel differs in each picture, which betrays a texture mixed up with a neighbour's
        // when they are drawn together.
        picture.fill(0, 0, 1, 1, Colour{0, 0, static_cast<float>(i) / COUNT}.pixel());
        Item& item = items.emplace_back(&layer);
        item.draw_texture_rect(Texture(picture), {0, 0, 16, 16});
        // A plain rectangle has no picture, so picture() has to yield white there for the tint to
        // come out as red.
        item.draw_rect({16, 0, 20, 16}, RED);
        item.set_position({20.0 * i, 0});
        item.set_filter(Item::Filter::NEAREST);
        item.set_material(turned);
    }
    stage().draw(0);
    // Twenty textures and the rectangles between them must share their draw calls.
    EXPECT_LE(stage().cost().draw_calls, 2);
    const Picture seen = stage().picture();
    for (int i = 0; i < COUNT; ++i) {
        EXPECT_EQ(seen.at(20 * i + 2, 2), WHITE.pixel());
        EXPECT_EQ(seen.at(20 * i + 14, 14), (Colour{0, 0, static_cast<float>(i) / COUNT}.pixel())) << i;
        EXPECT_EQ(seen.at(20 * i + 18, 2), RED.pixel());
    }
}

TEST(Material, moves_corners) {
    Item parent, flag(&parent);
    const std::vector<Vec2> cloth{{0, 0}, {20, 0}, {20, 10}, {0, 10}};
    flag.draw_colored_polygon(cloth, RED);
    flag.set_position({10, 10});
    flag.set_scale(2);
    flag.set_material(Material(
        "in float shade; vec4 fragment(vec4 colour, vec2 uv) { return vec4(colour.rgb * shade, 1.0); }",
        "out float shade; void vertex(inout vec2 position, inout vec4 colour, vec2 uv) {"
        "shade = 1.0 - position.x / 40.0; position.y += position.x / 2.0; }"));
    const Picture picture = drawn(parent);
    EXPECT_TRUE(near(picture.at(10, 12), RED.pixel(), 4));
    EXPECT_EQ(picture.at(48, 20), Pixel());
    // The vertex function works in the item's own units, before scale and position. Column 48 is x
    // 19.25 there: the shade is about 0.52, or 133, and the cloth sinks by 9.6 units, so it spans
    // y 29 to 49 and leaves 48, 20 empty.
    EXPECT_TRUE(near(picture.at(48, 40), {133, 0, 0, 255}, 4));
}

TEST(Material, a_broken_program_draws_nothing) {
    Item parent, item(&parent);
    parent.draw_rect(ALL, RED);
    item.draw_rect(ALL, WHITE);
    // The unknown name keeps the program from compiling; the white rectangle must then stay away
    // instead of being drawn without its material.
    item.set_material(Material("vec4 fragment(vec4 colour, vec2 uv) { return nonsense; }"));
    EXPECT_EQ(drawn(parent).at(9, 9), RED.pixel());
}
