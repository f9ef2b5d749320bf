/*
 * Measures what the canvas costs for scenes that change in different ways: items that only turn,
 * layers recorded anew, a moving zoom, a few new texts, and nothing at all. Most benchmarks build
 * their scene, then give measure_frames a function that alters it for a frame number. The seconds
 * reported for each frame are set by hand, so those benchmarks must be registered with
 * UseManualTime. All share one canvas, so a changed camera has to be put back.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <string>

#include "benches/engine/stage.h"
#include "engine/pictures.h"

// The time is ours alone: what the program does itself until it hands a frame to the graphics chip.

namespace {

/// Changes the scene, draws it, and counts both.
template <class Change>
void measure_frames(benchmark::State& state, Change change, const char* limits = "<=1ms <=30draws") {
    // One change and one draw come before the loop, so that preparing a new scene is not counted.
    // The first measured frame therefore has number 2.
    int frame = 0;
    change(++frame);
    canvas().draw(0);
    for (auto _ : state) {
        state.SetIterationTime(work_of_frame([&] { change(++frame); }));
    }
    // This is the count of the last frame alone, not a sum or a mean.
    state.counters["draws"] = canvas().cost().draw_calls;
    state.SetLabel(limits);
}

std::vector<Texture> sprites() {
    std::vector<Texture> textures;
    // Each texture has its own colour and is made separately, so the sprites really draw from 200
    // different pictures.
    for (int i = 0; i < 200; ++i)
        textures.emplace_back(Picture(128, 128, {static_cast<std::uint8_t>(i), 120, 200, 255}));
    return textures;
}

constexpr int SPRITES = 10'000;

// Fills an area of 1600 by 900 with 125 places in a row: 10,000 sprites make 80 rows of 11.25. The
// second division is between integers, so place 126 is at (12.8, 11.25).
Vec2 place(int i) { return {i % 125 * 12.8, i / 125 * 11.25}; }

void ten_thousand_turned_sprites(benchmark::State& state) {
    const std::vector<Texture> textures = sprites();
    Item layer = canvas().add_layer(1);
    std::vector<Item> items;
    for (int i = 0; i < SPRITES; ++i) {
        // The reference is good only until the next emplace_back, which may move the items to new
        // memory.
        Item& item = items.emplace_back(&layer);
        // 7 and 200 have no common factor, so neighbours get different textures (0, 7, 14 and so
        // on) and each of the 200 is used 50 times.
        item.draw_texture_rect(textures[static_cast<std::size_t>(i * 7 % 200)], {-8, -8, 8, 8});
        item.set_position(place(i));
    }
    measure_frames(state, [&](int frame) {
        for (int i = 0; i < SPRITES; ++i) items[static_cast<std::size_t>(i)].set_rotation(frame * 0.01 + i);
    });
}
BENCHMARK(ten_thousand_turned_sprites)->UseManualTime()->Unit(benchmark::kMillisecond);

// The least that it takes: turning the corners alone.
void ten_thousand_turned_sprites_baseline(benchmark::State& state) {
    std::vector<float> corners(SPRITES * 8);
    double angle = 0;
    for (auto _ : state) {
        angle += 0.01;
        for (int i = 0; i < SPRITES; ++i) {
            // The direction is already multiplied by 8, half the side of a sprite, so a single
            // step below both turns and scales a corner.
            const Vec2 way = Vec2::at_angle(angle + i) * 8, at = place(i);
            float* const to = &corners[static_cast<std::size_t>(i) * 8];
            for (int k = 0; k < 4; ++k) {
                // The corners go around the square: (-1, -1), (1, -1), (1, 1), (-1, 1).
                const double x = k == 0 || k == 3 ? -1 : 1, y = k < 2 ? -1 : 1;
                to[2 * k] = static_cast<float>(at.x + way.x * x - way.y * y);
                to[2 * k + 1] = static_cast<float>(at.y + way.y * x + way.x * y);
            }
        }
        benchmark::DoNotOptimize(corners.data());
    }
}
BENCHMARK(ten_thousand_turned_sprites_baseline)->Unit(benchmark::kMillisecond);

void ten_thousand_sprites_recorded_anew(benchmark::State& state) {
    const std::vector<Texture> textures = sprites();
    Item layer = canvas().add_layer(1);
    measure_frames(state, [&](int frame) {
        // Without this the sprites of each frame would be added to those of the frames before.
        layer.clear();
        for (int i = 0; i < SPRITES; ++i) {
            layer.draw_set_transform(place(i), frame * 0.01 + i);
            layer.draw_texture_rect(textures[static_cast<std::size_t>(i * 7 % 200)], {-8, -8, 8, 8});
        }
    });
}
BENCHMARK(ten_thousand_sprites_recorded_anew)->UseManualTime()->Unit(benchmark::kMillisecond);

/// A shadow, a ring, a picture and a badge for each.
void three_hundred_map_objects_recorded_anew(benchmark::State& state) {
    const std::vector<Texture> textures = sprites();
    Item layer = canvas().add_layer(1);
    const auto record = [&](int frame) {
        layer.clear();
        for (int i = 0; i < 300; ++i) {
            // The shift runs from 0 to 0.9 and starts again, so each frame differs from the last
            // while the objects stay where they are. Steps of 33 places spread the 300 objects
            // over nearly the whole area.
            const Vec2 at = place(i * 33) + Vec2{0.1 * (frame % 10), 0};
            layer.draw_circle(at + Vec2{0, 12}, 20, BLACK.with_alpha(0.4F));
            layer.draw_ring(at, 22, {1, 0.8F, 0.3F, 1}, 3);
            layer.draw_texture_rect(textures[static_cast<std::size_t>(i % 200)],
                                    {at.x - 16, at.y - 16, at.x + 16, at.y + 16});
            layer.draw_circle(at + Vec2{14, 14}, 8, {1, 0, 0, 1});
        }
    };
    measure_frames(state, record, "<=0.4ms <=30draws");
}
BENCHMARK(three_hundred_map_objects_recorded_anew)->UseManualTime()->Unit(benchmark::kMillisecond);

void a_zoom_over_five_thousand_rings(benchmark::State& state) {
    canvas().set_camera({});
    std::vector<Item> rings;
    for (int i = 0; i < 5000; ++i) {
        Item& ring = rings.emplace_back(&canvas().world());
        ring.draw_ring({0, 0}, 30, WHITE, 4);
        ring.draw_box({-9, -9, 9, 9}, {.fill = BLACK, .radius = Box::Corners(4)});
        ring.set_position({i % 100 * 100.0, i / 100 * 100.0});
    }
    measure_frames(state, [&](int frame) {
        // The zoom swings between a quarter and 4, since the exponent stays within -2 and 2. One
        // swing takes about 126 frames.
        canvas().set_camera(Camera{.position = {5000, 2500}, .zoom = std::exp2(2 * std::sin(frame * 0.05))});
    });
    // The next benchmarks draw on the same canvas and would otherwise inherit the last zoom.
    canvas().set_camera({});
}
BENCHMARK(a_zoom_over_five_thousand_rings)->UseManualTime()->Unit(benchmark::kMillisecond);

void five_hundred_texts_of_which_fifty_change(benchmark::State& state) {
    const Font font = Font::load("assets/fonts/PTSans-Bold.ttf");
    Item layer = canvas().add_layer(1);
    std::vector<Item> items;
    for (int i = 0; i < 500; ++i)
        items.emplace_back(&layer).set_position({i % 10 * 160.0, 18.0 * (i / 10 + 1)});
    const auto write = [&](int i, int number) {
        Item& item = items[static_cast<std::size_t>(i)];
        const std::string text = "Ресурсы: " + std::to_string(number);
        item.clear();
        item.draw_string_outline(font, {0, 0}, text, Item::Align::LEFT, -1, 16, 4, BLACK);
        item.draw_string(font, {0, 0}, text, Item::Align::LEFT, -1, 16);
    };
    for (int i = 0; i < 500; ++i) write(i, i);
    measure_frames(state, [&](int frame) {
        // Each frame rewrites the next fifty: frame 2 takes texts 100 to 149, and after ten frames
        // all have had their turn. The number grows with the frame, so a text is never rewritten
        // with what it already says.
        for (int i = 0; i < 50; ++i) write((frame * 50 + i) % 500, frame * 977 + i);
    });
}
BENCHMARK(five_hundred_texts_of_which_fifty_change)->UseManualTime()->Unit(benchmark::kMillisecond);

void a_still_screen(benchmark::State& state) {
    Item layer = canvas().add_layer(1);
    std::vector<Item> items;
    for (int i = 0; i < SPRITES; ++i) items.emplace_back(&layer).draw_rect({0, 0, 9, 9}, WHITE);
    // Draws the new items once, so that the loop finds nothing changed. There draw must return
    // false; a frame drawn without need makes the benchmark fail.
    canvas().draw(0);
    for (auto _ : state)
        if (canvas().draw(0)) state.SkipWithError("a frame was drawn");
}
BENCHMARK(a_still_screen);

}  // namespace
