/*
 * Times the loading of the game's tables and two lookups in them. The baseline of the loading only
 * reads and parses the same folder, so the difference is what building the data costs. The lookups
 * load the tables before the timed loop, and all paths are relative to the working directory.
 */
#include <benchmark/benchmark.h>

#include "base/files.h"
#include "base/json_reader.h"
#include "content/data.h"

namespace {

void load_tables(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Data::load("data"));
    state.SetLabel("<=50ms");
}
/// The same files read and looked through, without making anything of them.
void load_tables_baseline(benchmark::State& state) {
    for (auto _ : state)
        for (const std::string& name : files::list("data")) {
            json::Raw raw;
            const std::string text = files::read("data/" + name);
            benchmark::DoNotOptimize(json::parse(text, raw));
        }
}
BENCHMARK(load_tables)->Unit(benchmark::kMillisecond);
BENCHMARK(load_tables_baseline)->Unit(benchmark::kMillisecond);

/// A long letter with a building in each sentence.
void race_words(benchmark::State& state) {
    const auto data = Data::load("data");
    std::string text;
    for (int i = 0; i < 1000; ++i)
        text += "Постройте рынок и улучшите ратушу до 5 уровня, а стены подождут. ";
    for (auto _ : state) benchmark::DoNotOptimize(data->race_words(text, Race::elves));
    // The size is in bytes, and a Cyrillic letter takes two in UTF-8. The flag multiplies it by
    // the number of iterations and divides by the time, which gives a rate.
    state.counters["MB/s"] = benchmark::Counter(static_cast<double>(text.size()) / 1e6,
                                                benchmark::Counter::kIsIterationInvariantRate);
}
BENCHMARK(race_words)->Unit(benchmark::kMillisecond);

void building_level(benchmark::State& state) {
    const auto data = Data::load("data");
    const BuildingId key = "watchtower";
    for (auto _ : state) benchmark::DoNotOptimize(data->building_level(key, 7));
}
BENCHMARK(building_level);

}  // namespace
