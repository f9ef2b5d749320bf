#include <benchmark/benchmark.h>

#include <algorithm>

#include "benches/screens/town.h"
#include "screens/windows/season/list.h"

// What the season's windows cost.

namespace {

/// From "В бой" into the arena, and from the end of the fight to its card: the longest frame.
void into_the_arena_and_to_its_card(benchmark::State& state) {
    dev::Player& player = town();
    const SmallWindow small;
    for (auto _ : state) {
        player.game().daily = {};
        player.windows().open(window::events, EventsTab::expedition);
        double longest = 0;
        const auto watch = [&longest](int frames) {
            for (int i = 0; i < frames; ++i) longest = std::max(longest, frame_time());
        };
        const auto press = [&](Button* button) {
            longest = std::max(longest, frame_time([button] { button->press(); }));
        };
        for (int i = 0; i < 60; ++i) frame_time();  // he chooses
        while (Texture::any_loading() || Texture::any_arriving()) frame_time();
        press(player.seen<Button>("fight"));
        watch(300);
        press(player.button("Пропустить"));
        watch(30);
        if (!player.button("К экспедиции")) state.SkipWithError("there is no card");
        player.press_text("К экспедиции");
        player.windows().close_all();
        state.SetIterationTime(longest);
    }
    state.SetLabel("<=8ms");
}
BENCHMARK(into_the_arena_and_to_its_card)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->Repetitions(1);

}  // namespace
