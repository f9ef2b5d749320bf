/*
 * Times the longest frame while a window with unread pictures opens, and then, for seven kinds of
 * window, the frame that follows a `touch` of the game. All of it happens to the one player of
 * `town`, so each benchmark closes its windows and the first also puts the race back.
 */
#include <benchmark/benchmark.h>

#include "benches/screens/town.h"
#include "screens/windows/city/list.h"

// What the windows of the city cost in our own time, each at its fullest.

namespace {

/// A window whose pictures nobody has read yet: the longest frame until they are all there.
void first_opening(benchmark::State& state) {
    constexpr Race OTHERS = Race::dwarves;
    GameState& game = town().game();
    const SmallWindow small;
    const Race own = game.race;
    for (auto _ : state) {
        game.race = OTHERS;
        double longest = frame_time([] { town().windows().open(window::daily); });
        // Pictures may arrive well after the opening, so 60 more frames are watched: an opening of
        // 3 ms and a later frame of 7 ms give 7.
        for (int i = 0; i < 60; ++i) longest = std::max(longest, frame_time());
        state.SetIterationTime(longest);
    }
    town().windows().close_all();
    game.race = own;
    game.touch();
    state.SetLabel("<=8ms");
}
BENCHMARK(first_opening)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

using Open = void (*)(WindowLayer&);

constexpr int TIMES = 60;

void rebuild(benchmark::State& state, Open open) {
    town();
    const SmallWindow small;
    open(town().windows());
    // Lets the work of opening pass unmeasured, or it would count as rebuilding.
    for (int i = 0; i < 30; ++i) frame_time();
    for (auto _ : state) {
        town().game().touch();
        state.SetIterationTime(frame_time());
    }
    town().windows().close_all();
    state.SetLabel("<=4ms");
}

void open_academy(WindowLayer& windows) { windows.open(window::building, "academy"); }
void open_barracks(WindowLayer& windows) { windows.open(window::building, "barracks"); }
void open_farm(WindowLayer& windows) { windows.open(window::building, "farm"); }
void open_speedup(WindowLayer& windows) { windows.open(window::speedup, QueueKind::build, "farm"); }
void open_quests(WindowLayer& windows) { windows.open(window::quests); }
void open_daily(WindowLayer& windows) { windows.open(window::daily); }
void open_settings(WindowLayer& windows) { windows.open(window::settings); }

// Pastes the name into `open_##name`: `REBUILD(farm)` needs a function `open_farm` above it.
#define REBUILD(name)                              \
    BENCHMARK_CAPTURE(rebuild, name, &open_##name) \
        ->UseManualTime()                          \
        ->Unit(benchmark::kMillisecond)            \
        ->Iterations(TIMES)

REBUILD(academy);
REBUILD(barracks);
REBUILD(farm);
REBUILD(speedup);
REBUILD(quests);
REBUILD(daily);
REBUILD(settings);

}  // namespace
