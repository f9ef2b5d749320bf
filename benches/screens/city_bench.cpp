/*
 * Times the city's frames, at rest and with the camera dragged before each frame; one shared loop
 * takes the change as a callable and also reports the canvas's draw calls.
 */
#include <benchmark/benchmark.h>

#include "benches/screens/town.h"
#include "screens/city/camera.h"

namespace {

template <class Change>
void measure_frames(benchmark::State& state, Change change) {
    const SmallWindow small;
    CityView& city = town().city();
    frame_time();
    for (int frame = 1; auto _ : state) state.SetIterationTime(frame_time([&] { change(city, ++frame); }));
    state.counters["draws"] = app().canvas.cost().draw_calls;
}

void city_at_rest(benchmark::State& state) {
    measure_frames(state, [](CityView&, int) {});
    state.SetLabel("<=1ms");
}
BENCHMARK(city_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond);

void city_while_panning(benchmark::State& state) {
    measure_frames(state, [](CityView& city, int frame) {
        // The direction turns every 50 frames: 50 to 99 drag by 9, 100 to 149 by -9.
        city.set_camera(city::dragged(city.camera(), {frame / 50 % 2 ? 9.0 : -9.0, 4}));
    });
    state.SetLabel("<=3ms");
}
BENCHMARK(city_while_panning)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
