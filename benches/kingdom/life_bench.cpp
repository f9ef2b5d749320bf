/*
 * Times the upkeep of a large kingdom: making, packing and adopting its forest, filling it with
 * objects, finding homes, bringing objects back and looking them up by area. Several benchmarks
 * share the settled kingdom from kingdom(), and two of them change its spawn queue, so each of
 * these sets the queue as it needs it. Those that need an empty or a crowded map build their own.
 */
#include <benchmark/benchmark.h>

#include "base/clock.h"
#include "kingdom/forest.h"
#include "kingdom/homes.h"
#include "kingdom/settled_kingdom.h"

namespace {

constexpr int SIDE = 1200, CITIES = 1500;

void load_tables(const benchmark::State&) { use_data(Data::load("data")); }

/// A large kingdom that has seen some hours of life, with 30,000 objects.
SettledKingdom& kingdom() {
    // The tables are loaded inside the initialiser because the kingdom needs them, and the
    // benchmarks that use it have no Setup.
    static SettledKingdom life = [] {
        use_data(Data::load("data"));
        return SettledKingdom(1, SIDE, 2);
    }();
    // True on the first call only, provided that cities were settled. Later calls return the
    // kingdom as the last benchmark left it.
    if (life.kingdom.objects.of(ObjectKind::player).empty()) {
        life.settle(CITIES);
        life.live(4 * 3600);
    }
    return life;
}

void forest_made(benchmark::State& state) {
    const Kingdom map(1, SIDE, 2);
    for (auto _ : state) benchmark::DoNotOptimize(forest::make(map.terrain(), map.seed())->cuts);
    state.SetLabel("<=500ms");
}
void forest_made_baseline(benchmark::State& state) {
    // The mask has one point more than the side, so it holds 1201 by 1201 cells. The baseline
    // floods it from cell 0 and is a measure for one pass over the map.
    const WaterMask mask = water::water_mask(Kingdom(1, SIDE, 2).terrain().lines(), SIDE + 1, SIDE + 1);
    for (auto _ : state) {
        // Solid cells count as seen from the start, so the flood never enters them.
        std::vector<std::uint8_t> seen = mask.solid;
        std::vector<int> open{0};
        const auto visit = [&](int cell) {
            // Marks a cell at the moment it is pushed, so visit cannot push it a second time from
            // another neighbour.
            if (!std::exchange(seen[static_cast<std::size_t>(cell)], 1)) open.push_back(cell);
        };
        // Goes by index because open grows during the loop, which may invalidate iterators.
        for (std::size_t i = 0; i < open.size(); ++i) {
            // Cells are numbered row by row: 1205 is x 4, y 1, with 4 and 2406 as its neighbours
            // in the rows before and after.
            const int x = open[i] % (SIDE + 1), y = open[i] / (SIDE + 1);
            if (x > 0) visit(open[i] - 1);
            if (x < SIDE) visit(open[i] + 1);
            if (y > 0) visit(open[i] - SIDE - 1);
            if (y < SIDE) visit(open[i] + SIDE + 1);
        }
        benchmark::DoNotOptimize(open.size());
    }
}
BENCHMARK(forest_made)->Setup(load_tables)->Unit(benchmark::kMillisecond);
BENCHMARK(forest_made_baseline)->Setup(load_tables)->Unit(benchmark::kMillisecond);

void forest_packed(benchmark::State& state) {
    const FieldMask& forest = *kingdom().kingdom.forest();
    for (auto _ : state) benchmark::DoNotOptimize(forest.pack().kinds.data());
    state.SetLabel("<=50ms");
}
BENCHMARK(forest_packed)->Unit(benchmark::kMillisecond);

void forest_adopted(benchmark::State& state) {
    const FieldMaskPack pack = kingdom().kingdom.forest()->pack();
    // Made with the same seed and size as the kingdom that the pack comes from.
    Kingdom client(1, SIDE, 2);
    for (auto _ : state)
        if (!client.adopt_forest(pack)) state.SkipWithError("refused");
    state.SetLabel("<=20ms");
}
BENCHMARK(forest_adopted)->Unit(benchmark::kMillisecond);

void first_fill(benchmark::State& state) {
    SpawnRecord record;
    Kingdom fresh(1, SIDE, 2);
    // Asked for ahead of the loop, so that making the forest does not fall into the first measured
    // fill.
    fresh.forest();
    for (auto _ : state) {
        const auto filled = AreaFiller(fresh, record).fill(0, true);
        state.PauseTiming();
        // Takes the new objects out again, so that each iteration fills an empty map.
        for (const Id id : filled.added) fresh.objects.remove(id);
        state.ResumeTiming();
    }
    state.SetLabel("<=50ms");
}
BENCHMARK(first_fill)->Setup(load_tables)->Unit(benchmark::kMillisecond);

/// Each iteration is another newcomer, until the kingdom has its cities.
void home_with_province(benchmark::State& state) {
    SettledKingdom life(1, SIDE, 2);
    double worst = 0;
    for (auto _ : state) {
        // Timed by hand as well, because the library reports an average, and a single slow
        // newcomer would vanish in it.
        const double start = clocks::steady();
        if (life.settle(1) == 0) state.SkipWithError("no room");
        worst = std::max(worst, (clocks::steady() - start) * 1000);
    }
    state.counters["worst"] = worst;
    state.SetLabel("<=3ms <=50worst");
}
// The count is fixed because the kingdom grows with each iteration: 1500 newcomers go from an
// empty map to a full set of cities.
BENCHMARK(home_with_province)->Setup(load_tables)->Iterations(CITIES)->Unit(benchmark::kMillisecond);

void home_in_a_full_kingdom(benchmark::State& state) {
    SettledKingdom life(1, SIDE, 2);
    // Settles groups of 50 until not one more finds a place.
    while (life.settle(50) > 0) {
    }
    int seed = 0;
    for (auto _ : state) {
        ++seed;
        const Race race = RACE_KEYS[static_cast<std::size_t>(seed) % RACE_KEYS.size()];
        // The home is looked up but not taken, so the kingdom stays as full as it was.
        benchmark::DoNotOptimize(find_home(life.kingdom, {.seed = seed, .race = race}).has_value());
    }
    state.SetLabel("<=50ms");
}
BENCHMARK(home_in_a_full_kingdom)->Setup(load_tables)->Unit(benchmark::kMillisecond);

void object_comes_back(benchmark::State& state) {
    SettledKingdom& life = kingdom();
    std::vector<Id> ids;
    for (const MapObject& object : life.kingdom.objects)
        if (!object.home.empty()) ids.push_back(object.id);
    std::size_t next = 0;
    // Leaves the queue empty, so that each fill deals with the one object queued just before it.
    life.record.home_q.clear();
    for (auto _ : state) {
        state.PauseTiming();
        Id& id = ids[next++ % ids.size()];
        // Must come before the removal, since it reads the object from the kingdom.
        spawn::queue(life.record, *life.kingdom.objects.find(id), ++life.now);
        life.kingdom.objects.remove(id);
        state.ResumeTiming();
        const auto added = spawn::fill_home(life.kingdom, life.record, life.now).added;
        // The slot is used again when the list has been gone through, so it takes the id under
        // which the object came back.
        if (!added.empty()) id = added.front();
    }
    state.SetLabel("<=0.2ms");
}
BENCHMARK(object_comes_back)->Unit(benchmark::kMillisecond);

void second_with_nothing_due(benchmark::State& state) {
    SettledKingdom& life = kingdom();
    Reaper reaper(life.kingdom, life.record);
    // Clears away what is already due, so that the measured calls find nothing to do.
    reaper.reap(life.now);
    // All 3000 entries are due an hour after life.now, which stands still here, so none ever comes
    // up.
    life.record.home_q.assign(3000, {.home = "u1", .due = life.now + 3600});
    for (auto _ : state) {
        benchmark::DoNotOptimize(reaper.reap(life.now).size());
        benchmark::DoNotOptimize(spawn::fill_home(life.kingdom, life.record, life.now).fail);
    }
    state.SetLabel("<=20us");
}
void second_with_nothing_due_baseline(benchmark::State& state) {
    const SettledKingdom& life = kingdom();
    for (auto _ : state) {
        int waiting = 0;
        for (const MapObject& object : life.kingdom.objects) waiting += object.is_waiting();
        benchmark::DoNotOptimize(waiting);
    }
}
BENCHMARK(second_with_nothing_due)->Unit(benchmark::kMicrosecond);
BENCHMARK(second_with_nothing_due_baseline)->Unit(benchmark::kMicrosecond);

/// A square somewhere on the map.
Rect any_square(int& draw, double side) {
    // Steps through the map in a fixed scattered order: the first draw, 7919, gives the corner
    // (719, 8), the next (538, 17). Corners go up to 899, so a square of 300 ends at 1199 and
    // stays on the map. Both benchmarks start at 0 and so ask for the same squares.
    draw = (draw + 7919) % 1'000'000;
    const Vec2 corner{1.0 * (draw % 900), 1.0 * (draw / 900 % 900)};
    return Rect::sized(corner.x, corner.y, side, side);
}
void objects_visited(benchmark::State& state) {
    const MapObjects& objects = kingdom().kingdom.objects;
    int draw = 0;
    for (auto _ : state) {
        int found = 0;
        // Counts through a callback, while the baseline asks for the found objects and takes their
        // number.
        objects.visit(any_square(draw, static_cast<double>(state.range())),
                      [&](const MapObject&) { ++found; });
        benchmark::DoNotOptimize(found);
    }
    state.SetLabel(state.range() < 100 ? "<=0.3us" : "<=10us");
}
void objects_visited_baseline(benchmark::State& state) {
    const MapObjects& objects = kingdom().kingdom.objects;
    int draw = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(objects.in(any_square(draw, static_cast<double>(state.range()))).size());
}
BENCHMARK(objects_visited)->Arg(8)->Arg(300)->Unit(benchmark::kMicrosecond);
BENCHMARK(objects_visited_baseline)->Arg(8)->Arg(300)->Unit(benchmark::kMicrosecond);

}  // namespace
