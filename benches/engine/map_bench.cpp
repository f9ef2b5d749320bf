/*
 * Builds a large map of ground, scenery, badges, names and marches, and measures frames while a
 * camera looks at it or flies over it. Map records its items once; after that only the marches
 * change their positions. Each benchmark gives fly a function from frame number to camera, and fly
 * repeats the flight, reporting the mean time of a frame and the longest one. The camera belongs
 * to the shared canvas and is reset at the end.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <map>
#include <string>

#include "base/random.h"
#include "benches/engine/stage.h"

// A part of a kingdom as its map keeps it: squares of ground, scenery and badges that are recorded once,
// names above them, and marches on their way. The time is ours alone, without the graphics chip's.

namespace {

constexpr int CHUNKS = 21;
// 21 squares of 1200 make a side of 25,200, and the map has 441 squares.
constexpr double CHUNK = 1200, SIDE = CHUNKS * CHUNK;

/// Pictures of trees, mountains, cities and camps.
const std::vector<Texture>& sprites() {
    // Made at the first call and shared by all maps. The vector is never deleted, so no texture is
    // destroyed while the program shuts down.
    static const auto& kept = *new std::vector<Texture>([] {
        std::vector<Texture> made;
        for (int i = 0; i < 60; ++i)
            made.emplace_back(Picture(200, 200, {static_cast<std::uint8_t>(4 * i), 120, 60, 255}));
        return made;
    }());
    return kept;
}

class Map {
  public:
    Map() {
        for (int i = 0; i < CHUNKS * CHUNKS; ++i) add_chunk({i % CHUNKS * CHUNK, i / CHUNKS * CHUNK});
        for (int i = 0; i < 1500; ++i) add_name("[ЛИС] Правитель " + std::to_string(i));
        for (int i = 0; i < 300; ++i) {
            Item& march = marches_.emplace_back(&canvas().world());
            march.draw_circle({0, 0}, 20, BLACK.with_alpha(0.4F));
            march.draw_texture_rect(sprite(), {-30, -40, 30, 20});
        }
    }

    void move(int frame) {
        for (std::size_t i = 0; i < marches_.size(); ++i) {
            // The marches start 1000 apart and go 3 further each frame, and fmod brings them back
            // at the edge: march 26 begins at 26,000, which becomes x = 800.
            const double way = 1000.0 * static_cast<double>(i) + 3 * frame;
            marches_[i].set_position({std::fmod(way, SIDE), std::fmod(way * 0.37, SIDE)});
        }
    }

  private:
    Item& add(int order, Vec2 place) {
        Item& item = items_.emplace_back(&canvas().world());
        // The order puts all ground below all scenery, then badges, then names, whichever square
        // they belong to.
        item.set_order(order);
        item.set_position(place);
        return item;
    }
    const Texture& sprite() { return sprites()[static_cast<std::size_t>(random_.whole(0, 59))]; }

    void add_chunk(Vec2 corner) {
        // Three references are held at once while items are still being added. That works because
        // a deque leaves its elements in place when it grows at the end; a vector could move them.
        Item &ground = add(0, corner), &scenery = add(1, corner), &badges = add(2, corner);
        for (int i = 0; i < 3; ++i) {
            std::vector<Vec2> path;
            // 21 points, 60 apart, reach from one edge of the square to the other. The three paths
            // keep to heights of 0 to 200, 400 to 600 and 800 to 1000, so they never cross.
            for (int k = 0; k <= 20; ++k) path.push_back({k * 60.0, random_.real(0, 200) + 400 * i});
            ground.draw_polyline(path, {0.45F, 0.34F, 0.18F, 0.28F}, 13, true);
            // The same path again, narrower and lighter, leaves the first one visible as a border.
            ground.draw_polyline(path, {0.72F, 0.6F, 0.38F, 0.45F}, 7, true);
        }
        for (int i = 0; i < 40; ++i) {
            const Vec2 at{random_.real(0, CHUNK), 30.0 * i};
            scenery.draw_circle(at + Vec2{0, 30}, 50, BLACK.with_alpha(0.3F));
            scenery.draw_texture_rect(sprite(), {at.x - 75, at.y - 100, at.x + 75, at.y + 50});
            // Only every eighth place gets a badge, which makes five in a square.
            if (i % 8 != 0) continue;
            badges.draw_circle(at, 24, {0.2F, 0.4F, 0.7F, 1});
            badges.draw_ring(at, 24, {0.9F, 0.75F, 0.4F, 1}, 4);
            badges.draw_string(font_, at + Vec2{-10, 9}, std::to_string(random_.whole(1, 25)),
                               Item::Align::LEFT, -1, 26);
        }
    }
    void add_name(const std::string& text) {
        const double x = random_.real(0, SIDE), y = random_.real(0, SIDE);
        Item& name = add(3, {x, y});
        name.draw_string_outline(font_, {0, 0}, text, Item::Align::LEFT, -1, 30, 6, BLACK);
        name.draw_string(font_, {0, 0}, text, Item::Align::LEFT, -1, 30);
    }

    // The fixed seed gives the same map every time, so that runs can be compared. One more draw
    // anywhere in the building changes all that comes after it.
    Random random_{5};
    const Font font_ = Font::load("assets/fonts/PTSans-Bold.ttf");
    std::deque<Item> items_, marches_;
};

/// Flies over the map again and again. A frame counts as long as it took in the best of the rounds.
template <class Flight>
void fly(benchmark::State& state, int frames, const char* limits, Flight flight) {
    Map map;
    std::map<int, double> best;
    // The first draw of the new map is left out of the measurement.
    canvas().set_camera(flight(0));
    canvas().draw(0);
    for (auto _ : state) {
        double all = 0;
        for (int frame = 0; frame < frames; ++frame) {
            const double seconds = work_of_frame([&] {
                map.move(frame);
                canvas().set_camera(flight(frame));
            });
            // In the first round this stores the time; later it finds the entry, and the smaller
            // time is kept. A frame that took 0.9 ms and then 0.6 ms counts as 0.6, so a chance
            // interruption does not pass for a slow frame.
            const auto [known, first] = best.try_emplace(frame, seconds);
            known->second = std::min(known->second, seconds);
            all += seconds;
        }
        state.SetIterationTime(all / frames);
    }
    double longest = 0;
    for (const auto& [frame, seconds] : best) longest = std::max(longest, seconds);
    state.counters["ms in the longest frame"] = longest * 1000;
    state.counters["draws"] = canvas().cost().draw_calls;
    state.SetLabel(limits);
    canvas().set_camera({});
}

constexpr Vec2 MIDDLE{SIDE / 2, SIDE / 2};

void a_kingdom_at_rest(benchmark::State& state) {
    // The camera stands still, but the marches still move, so there is something new in each
    // frame.
    fly(state, 8, "<=0.5ms", [](int) { return Camera{.position = MIDDLE, .zoom = 0.6}; });
}
BENCHMARK(a_kingdom_at_rest)->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

void a_kingdom_seen_from_afar(benchmark::State& state) {
    fly(state, 8, "<=2ms", [](int) { return Camera{.position = MIDDLE, .zoom = 0.12}; });
}
BENCHMARK(a_kingdom_seen_from_afar)->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

void a_flight_over_a_kingdom(benchmark::State& state) {
    fly(state, 100, "<=1ms", [](int frame) {
        // Goes from (2000, 4000) to (21,800, 18,850) in 100 frames and so stays within the map.
        return Camera{.position = {2000 + 200.0 * frame, 4000 + 150.0 * frame}, .zoom = 0.6};
    });
}
BENCHMARK(a_flight_over_a_kingdom)->UseManualTime()->Iterations(2)->Unit(benchmark::kMillisecond);

void a_kingdom_pinched_together_and_apart(benchmark::State& state) {
    fly(state, 60, "<=2ms", [](int frame) {
        // The zoom goes from 1.6 down to 0.12 at frame 30 and back. The power makes each frame
        // change it by the same factor: at frame 15 it is about 0.44, not the middle of 0.86.
        return Camera{.position = MIDDLE, .zoom = 1.6 * std::pow(0.12 / 1.6, 1 - std::abs(frame / 30.0 - 1))};
    });
}
BENCHMARK(a_kingdom_pinched_together_and_apart)
    ->UseManualTime()
    ->Iterations(2)
    ->Unit(benchmark::kMillisecond);

}  // namespace
