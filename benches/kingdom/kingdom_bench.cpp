/*
 * Times the making of a kingdom's terrain, the making of a whole offline map, and the search for
 * objects near a point. The search is compared with a plain scan over the same 30,000 objects.
 */
#include <benchmark/benchmark.h>

#include "content/data.h"
#include "kingdom/offline_world.h"

namespace {

// Given to Setup, which runs it before the benchmark and outside its time.
void load_tables(const benchmark::State&) { use_data(Data::load("data")); }

void kingdom_terrain(benchmark::State& state) {
    // A new seed for each iteration spreads the result over many maps.
    std::int64_t seed = 0;
    for (auto _ : state) benchmark::DoNotOptimize(Kingdom(++seed, 1200, 2).terrain().gates.data());
    state.SetLabel("<=50ms");
}
BENCHMARK(kingdom_terrain)->Setup(load_tables)->Unit(benchmark::kMillisecond);

void offline_map_with_objects(benchmark::State& state) {
    std::int64_t seed = 0;
    for (auto _ : state) {
        Kingdom kingdom(++seed, Kingdom::BASE, 1);
        offline_world::generate(kingdom, Race::humans);
        benchmark::DoNotOptimize(offline_world::decor(kingdom).data());
    }
    state.SetLabel("<=30ms");
}
BENCHMARK(offline_map_with_objects)->Setup(load_tables)->Unit(benchmark::kMillisecond);

/// A large kingdom has about as many objects.
void fill(MapObjects& objects) {
    for (int i = 0; i < 30000; ++i) {
        MapObject camp;
        camp.id = Id("k" + std::to_string(i));
        // The positions repeat after 1200 objects, so 25 of them share each point: objects 1 and
        // 1201 both lie at (7, 13).
        camp.x = i * 7 % 1200, camp.y = i * 13 % 1200;
        objects.put(camp);
    }
}

void objects_near(benchmark::State& state) {
    MapObjects objects;
    fill(objects);
    int i = 0;
    for (auto _ : state) {
        i += 17;
        // The different divisors pull x and y apart after the first lap: 1207 gives (7, 8).
        benchmark::DoNotOptimize(objects.near({1.0 * (i % 1200), 1.0 * (i % 1199)}, 10).size());
    }
}
void objects_near_baseline(benchmark::State& state) {
    MapObjects objects;
    fill(objects);
    int i = 0;
    for (auto _ : state) {
        i += 17;
        const Vec2 p{1.0 * (i % 1200), 1.0 * (i % 1199)};
        benchmark::DoNotOptimize(std::count_if(objects.begin(), objects.end(), [p](const MapObject& object) {
            return object.at().distance(p) <= 10;
        }));
    }
}
BENCHMARK(objects_near);
BENCHMARK(objects_near_baseline);

}  // namespace
