#include <benchmark/benchmark.h>

#include <algorithm>

#include "base/format.h"
#include "benches/screens/town.h"
#include "kit/ui.h"
#include "screens/windows/list.h"

// What windows and screens cost in our own time, without the renderer's.

namespace {

constexpr int CONTROLS = 1000, TEXTS = 200;

void full_window(Body& body) {
    for (int i = 0; i < CONTROLS / 4; ++i)
        body.add(
            UI::hbox({UI::label("Строка"), UI::label("и число", 20, UI::DIM), UI::button("Выбрать", {})}));
}
constexpr WindowKind FULL{"full", &full_window};

void rebuild_window(benchmark::State& state) {
    town().windows().open(FULL);
    for (int i = 0; i < 30; ++i) frame_time();
    for (auto _ : state) {
        town().game().touch();
        state.SetIterationTime(frame_time());
    }
    town().windows().close();
    state.SetLabel("<=4ms");
}
BENCHMARK(rebuild_window)->UseManualTime()->Unit(benchmark::kMillisecond);

void rebuild_window_baseline(benchmark::State& state) {
    Control& layer = town().app.controls.add_layer(4);
    Column& column = layer.add<Column>();
    for (auto _ : state) {
        state.SetIterationTime(frame_time([&column] {
            column.clear();
            for (int i = 0; i < CONTROLS; ++i) column.add<Control>();
        }));
    }
    layer.remove();
}
BENCHMARK(rebuild_window_baseline)->UseManualTime()->Unit(benchmark::kMillisecond);

void asking_window(Body& body) {
    for (int i = 0; i < TEXTS; ++i)
        body.add(UI::label([&game = body.game, i] {
            return text::filled("%d: %s", i, text::fmt(std::floor(game.resources.get(Resource::food))));
        }));
}
constexpr WindowKind ASKING{"asking", &asking_window};

void ask_200_texts(benchmark::State& state) {
    town().windows().open(ASKING);
    for (int i = 0; i < 30; ++i) frame_time();
    for (auto _ : state) state.SetIterationTime(frame_time());
    town().windows().close();
    state.SetLabel("<=0.2ms");
}
BENCHMARK(ask_200_texts)->UseManualTime()->Unit(benchmark::kMillisecond);

void ask_200_texts_baseline(benchmark::State& state) {
    for (int i = 0; i < 30; ++i) frame_time();
    for (auto _ : state) state.SetIterationTime(frame_time());
}
BENCHMARK(ask_200_texts_baseline)->UseManualTime()->Unit(benchmark::kMillisecond);

/// From the first picture of a new client until the newcomer stands in his city: the longest frame.
void way_into_the_city(benchmark::State& state) {
    town();
    app().window.resize(320, 180);  // a software renderer draws for long, and counts for nothing here
    const auto press = [](dev::Player& player, const char* name) {
        player.app.controls.handle(InputEvent::press(player.seen(name)->on_canvas().center()));
        player.app.controls.handle(InputEvent::release(player.seen(name)->on_canvas().center()));
    };
    for (auto _ : state) {
        dev::Stage stage(app(), true);
        dev::Player& player = stage.come();
        double longest = 0;
        const auto watch = [&longest](int count) {
            for (int i = 0; i < count; ++i) longest = std::max(longest, frame_time());
        };
        watch(60);
        press(player, "start_btn");
        player.seen<TextField>("login")->set_text("hero_1");
        player.seen<TextField>("password")->set_text("1234567");
        player.seen<TextField>("password")->focus();
        player.app.controls.handle(InputEvent::typed("8"));
        press(player, "main_btn");
        watch(120);
        press(player, "choose_dwarves");
        watch(10);
        press(player, "play");
        watch(240);
        if (!player.city().active()) state.SkipWithError("he never came there");
        state.SetIterationTime(longest);
    }
    app().window.resize(1600, 900);
    state.SetLabel("<=10ms");
}
BENCHMARK(way_into_the_city)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
