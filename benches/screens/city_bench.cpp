#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/frames.h"
#include "screens/city/camera.h"
#include "screens/shell/main_screen.h"

// A frame of a grown city, in our own time alone: until it is handed to the graphics chip.

namespace {

constexpr double FRAME = 1 / 60.0;

App& app() {
    static App& one = *new App({.title = "measurements", .display = false});
    return one;
}

MainScreen& screen() {
    static MainScreen& one = []() -> MainScreen& {
        use_data(Data::load("data"));
        const std::vector<std::string> words{
            "fresh",
            "race=humans",
            "queues=2",
            "resv=900000,900000,900000,900000",
            "blv=town_hall:9,farm:8,sawmill:8,quarry:8,mine:7,academy:8,barracks:7,archery:7,stable:6,"
            "mage_tower:5,hospital:6,market:4,embassy:4,watchtower:4,wall:8",
            "build=farm,academy"};
        return *new MainScreen(app(), {"", DevWords(words), Audio::Output::NONE});
    }();
    return one;
}

using Clock = std::chrono::steady_clock;

template <class Change>
void measure_frames(benchmark::State& state, Change change) {
    CityView& city = screen().city_view();
    app().frame(FRAME);
    for (int frame = 1; auto _ : state) {
        const auto start = Clock::now();
        change(city, ++frame);
        frames::pass(FRAME);
        app().controls.update();
        const double passed = std::chrono::duration<double>(Clock::now() - start).count();
        app().canvas.draw(frames::now());
        glFinish();  // so that a software renderer is not still busy when the next frame is measured
        state.SetIterationTime(passed + app().canvas.cost().own_seconds);
    }
    state.counters["draws"] = app().canvas.cost().draw_calls;
}

void city_at_rest(benchmark::State& state) {
    measure_frames(state, [](CityView&, int) {});
    state.SetLabel("<=1ms");
}
BENCHMARK(city_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond);

void city_while_panning(benchmark::State& state) {
    measure_frames(state, [](CityView& city, int frame) {
        city.set_camera(city::dragged(city.camera(), {frame / 50 % 2 ? 9.0 : -9.0, 4}));
    });
    state.SetLabel("<=3ms");
}
BENCHMARK(city_while_panning)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
