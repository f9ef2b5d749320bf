/*
 * Draws items on the canvas that stage() lends and reads single pixels back, or asks draw()
 * whether it had anything to do. The window has 1600 x 900 pixels, so one unit of the canvas is
 * one pixel unless a test resizes it or moves the camera. The canvas and the window are borrowed,
 * which is why camera and window size are set back at the end of the tests that change them. The
 * camera's limits are tested with matrices alone.
 */
#include "engine/canvas.h"

#include <GLES3/gl3.h>

#include "tests/engine/stage.h"

TEST(Canvas, layers_lie_above_the_world_by_their_depth) {
    Canvas& canvas = stage();
    Item ground(&canvas.world());
    ground.draw_rect({0, 0, 100, 100}, RED);
    // Two layers have the same depth, 2: the one added later lies above, so blue covers green up
    // to x = 50.
    Item high = canvas.add_layer(5), low = canvas.add_layer(2), other = canvas.add_layer(2);
    high.draw_rect({0, 0, 30, 100}, WHITE);
    low.draw_rect({0, 0, 60, 100}, GREEN);
    other.draw_rect({0, 0, 50, 100}, BLUE);
    // The camera moves the world but not the layers. At zoom 8 the ground, 100 wide, covers 800
    // pixels around x = 800, from 400 to 1200.
    canvas.set_camera(Camera{.position = {50, 50}, .zoom = 8});

    const Picture picture = canvas.picture();
    EXPECT_EQ(picture.at(20, 60), WHITE.pixel());
    EXPECT_EQ(picture.at(40, 60), BLUE.pixel());
    EXPECT_EQ(picture.at(55, 60), GREEN.pixel());
    EXPECT_EQ(picture.at(1190, 60), RED.pixel()) << "800 units wide around the middle";
    EXPECT_EQ(picture.at(1210, 60), BLACK.pixel());
    // (1200 - 800) / 8 + 50 = 100, and the middle row stays at 50.
    EXPECT_EQ(canvas.to_world({1200, 450}), (Vec2{100, 50}));
    EXPECT_EQ(canvas.to_canvas({100, 50}), (Vec2{1200, 450}));
    canvas.set_camera({});
}

TEST(Canvas, shows_only_the_wished_layers_of_visibility) {
    Canvas& canvas = stage();
    Item world(&canvas.world()), frozen(&world), live(&world);
    frozen.draw_rect({0, 0, 50, 50}, RED);
    live.draw_rect({0, 0, 20, 50}, GREEN);
    world.set_mask(3);
    // An item shows where its mask shares a bit with the canvas's: 2 and 1 share none, 2 and 3 do.
    // The parent's 3 meets both, so it hides neither child.
    frozen.set_mask(2);
    canvas.set_mask(1);
    EXPECT_EQ(canvas.picture().at(30, 9), BLACK.pixel());
    EXPECT_EQ(canvas.picture().at(9, 9), GREEN.pixel());
    canvas.set_mask(3);
    EXPECT_EQ(canvas.picture().at(30, 9), RED.pixel());
}

TEST(Canvas, draws_nothing_when_nothing_changed) {
    Canvas& canvas = stage();
    Item layer = canvas.add_layer(1), item(&layer);
    item.draw_rect({0, 0, 50, 50}, RED);
    EXPECT_TRUE(canvas.draw(1));
    EXPECT_FALSE(canvas.draw(2));

    item.clear();
    item.draw_rect({0, 0, 50, 50}, RED);
    EXPECT_FALSE(canvas.draw(3)) << "recorded anew, but the same";

    item.set_position({1, 0});
    EXPECT_TRUE(canvas.draw(4));
    // Leaving the view changes the picture, so this has to be drawn. The next move starts and ends
    // outside it.
    item.set_position({2000, 0});
    EXPECT_TRUE(canvas.draw(5));
    item.set_position({3000, 0});
    EXPECT_FALSE(canvas.draw(6)) << "moved where nobody sees it";
    canvas.refresh();
    EXPECT_TRUE(canvas.draw(7));

    Texture texture(quarters());
    Item image(&layer);
    image.draw_texture_rect(texture, {0, 0, 4, 4});
    EXPECT_TRUE(canvas.draw(8));
    texture.update(Picture(4, 4, RED.pixel()));
    EXPECT_TRUE(canvas.draw(9)) << "only the texture's pixels changed";

    Item moving(&layer);
    // No item changes between the last two draws. It is the use of time in the material that keeps
    // the canvas drawing.
    moving.set_material(Material("vec4 fragment(vec4 colour, vec2 uv) { return colour * fract(time); }"));
    moving.draw_rect({0, 0, 50, 50}, RED);
    EXPECT_TRUE(canvas.draw(10));
    EXPECT_TRUE(canvas.draw(11)) << "a material follows the time";
}

TEST(Canvas, grows_with_the_shape_of_the_screen) {
    Canvas& canvas = stage();
    Item layer = canvas.add_layer(1);
    layer.draw_rect({1900, 800, 2000, 900}, RED);
    stage_window().resize(2400, 1080);
    // The height stays at 900 units: 1080 / 900 gives a scale of 1.2, and 2400 / 1.2 a width of
    // 2000. At 800 x 450 the scale is 0.5 and the size is 1600 x 900 again.
    EXPECT_EQ(canvas.size(), (Vec2{2000, 900}));
    EXPECT_EQ(canvas.scale(), 1.2);
    EXPECT_EQ(canvas.picture().at(2399, 1079), RED.pixel());
    stage_window().resize(800, 450);
    EXPECT_EQ(canvas.size(), (Vec2{1600, 900}));
    stage_window().resize(1600, 900);
}

TEST(Canvas, shows_the_same_sharp_or_not) {
    Canvas& canvas = stage();
    Item layer = canvas.add_layer(1);
    layer.draw_rect({0, 0, 800, 100}, RED);
    for (const bool sharp : {false, true}) {
        canvas.set_sharp(sharp);
        EXPECT_TRUE(canvas.draw(0));
        const auto red = [](int x, int y) {
            Pixel seen;
            // Reads the window's own framebuffer instead of picture(), so that the last step onto
            // the screen is tested too.
            glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
            // OpenGL counts rows from the bottom: row 99 from the top is row 800 here.
            glReadPixels(x, 899 - y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &seen);
            return int{seen.r};
        };
        EXPECT_EQ(red(799, 99), 255);
        EXPECT_EQ(red(801, 99), 0);
        EXPECT_EQ(red(799, 101), 0);
    }
}

TEST(Canvas, a_snapshot_shows_what_the_canvas_showed) {
    Canvas& canvas = stage();
    Item layer = canvas.add_layer(1), item(&layer), still(&layer);
    item.draw_rect({100, 50, 200, 150}, RED);
    // Taken before the item is cleared: the texture has to keep the pixels, not a link to the
    // items.
    const Texture snapshot = canvas.snapshot();
    EXPECT_EQ(snapshot.size(), (Vec2{1600, 900}));
    item.clear();
    still.draw_texture_rect(snapshot, {0, 0, 800, 450});
    const Picture picture = canvas.picture();
    EXPECT_EQ(picture.at(75, 50), RED.pixel());
    EXPECT_EQ(picture.at(75, 20), BLACK.pixel());
    // Drawn at half size, the red lies between y = 25 and 75. Upside down it would lie between 375
    // and 425, which this pixel would show.
    EXPECT_EQ(picture.at(75, 400), BLACK.pixel());
}

TEST(Camera, stays_inside_its_limits_while_they_are_large_enough) {
    const Vec2 canvas{1600, 900};
    // What the camera sees, in units of the world: the corners of the canvas sent back through the
    // view.
    const auto seen = [&](const Camera& camera) {
        const Matrix back = camera.view(canvas).inverse();
        return Rect::around(back * Vec2{0, 0}, back * canvas);
    };
    const Rect limits{-2000, -1000, 2000, 1000};
    EXPECT_EQ(seen({.position = {0, 0}, .zoom = 0.5, .limits = limits}), (Rect{-1600, -900, 1600, 900}));
    // Half the view is 1600 wide, so it would reach to 2500. It is pushed back by 500 to end at
    // the limit of 2000.
    EXPECT_EQ(seen({.position = {900, 0}, .zoom = 0.5, .limits = limits}), (Rect{-1200, -900, 2000, 900}));
    // At zoom 2 the view is 800 x 450. Across, the offset moves -1300 to -1290. Upwards it would
    // begin at -1125 and is held at -1000.
    EXPECT_EQ(seen({.position = {-900, -900}, .zoom = 2, .offset = {10, 0}, .limits = limits}),
              (Rect{-1290, -1000, -490, -550}));
    // The view, 6400 x 3600, is larger than the limits, so it is centred on them and the position
    // no longer counts.
    EXPECT_EQ(seen({.position = {900, 50}, .zoom = 0.25, .limits = limits}),
              (Rect{-3200, -1800, 3200, 1800}));
}
