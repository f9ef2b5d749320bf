/*
 * Times three things: rebuilding a window of 1000 controls, keeping open a window whose 200 labels
 * take their text from a function, and leading a newcomer from the first picture into his city.
 * The two windows each have a baseline to be read beside them. The newcomer's way runs on a new
 * `Stage` in each iteration, driven by input events, and is registered twice: first while pictures
 * are still unread, then again with the full time of a frame.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "base/format.h"
#include "benches/screens/town.h"
#include "kit/ui.h"
#include "screens/windows/list.h"

// What windows and screens cost in our own time, without the renderer's.

namespace {

constexpr int CONTROLS = 1000, TEXTS = 200;

void full_window(Body& body) {
    // A row counts as four controls, the box and its three children, so 1000 / 4 = 250 rows.
    for (int i = 0; i < CONTROLS / 4; ++i)
        body.add(
            UI::hbox({UI::label("Строка"), UI::label("и число", 20, UI::DIM), UI::button("Выбрать", {})}));
}
constexpr WindowKind FULL{"full", &full_window};

void rebuild_window(benchmark::State& state) {
    const SmallWindow small;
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
    const SmallWindow small;
    Control& layer = town().app.controls.add_layer(4);
    Column& column = layer.add<Column>();
    for (auto _ : state) {
        state.SetIterationTime(frame_time([&column] {
            // Timed along with the adding, since a rebuild has to get rid of its old controls too.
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
            // Runs whenever the label asks, long after the loop has ended: hence `i` is copied,
            // while the game is held by reference and must outlive the window.
            return text::filled("%d: %s", i, text::fmt(std::floor(game.resources.get(Resource::food))));
        }));
}
constexpr WindowKind ASKING{"asking", &asking_window};

void ask_200_texts(benchmark::State& state) {
    const SmallWindow small;
    town().windows().open(ASKING);
    for (int i = 0; i < 30; ++i) frame_time();
    // Nothing changes between these frames, so whatever exceeds the baseline is the price of the
    // window merely standing there.
    for (auto _ : state) state.SetIterationTime(frame_time());
    town().windows().close();
    state.SetLabel("<=0.2ms");
}
BENCHMARK(ask_200_texts)->UseManualTime()->Unit(benchmark::kMillisecond);

void ask_200_texts_baseline(benchmark::State& state) {
    const SmallWindow small;
    for (int i = 0; i < 30; ++i) frame_time();
    for (auto _ : state) state.SetIterationTime(frame_time());
}
BENCHMARK(ask_200_texts_baseline)->UseManualTime()->Unit(benchmark::kMillisecond);

/// A touch that takes no time.
void press(const dev::Player& player, const char* name) {
    // The control must already be on the screen. Both events are handled outside the timing; what
    // they set off shows in the frames watched next.
    const Vec2 at = player.seen(name)->on_canvas().center();
    player.app.controls.handle(InputEvent::press(at));
    player.app.controls.handle(InputEvent::release(at));
}

/// From the first picture of a new client until a newcomer has looked around in his city: the longest frame.
void go_into_the_city(benchmark::State& state, double (*frame)()) {
    const SmallWindow small;
    for (auto _ : state) {
        // Made anew for each iteration and gone at its end, while the app and the pictures it has
        // read stay.
        dev::Stage stage(app(), true);
        const dev::Player& player = stage.come();
        double longest = 0;
        const auto watch = [&](int frames) {
            for (int i = 0; i < frames; ++i) longest = std::max(longest, frame());
        };
        watch(60);
        press(player, "start_btn");
        player.seen<TextField>("login")->set_text("hero_1");
        player.seen<TextField>("password")->set_text("1234567");
        // The last character goes through the input, as a player's would, and needs the focus
        // first.
        player.seen<TextField>("password")->focus();
        player.app.controls.handle(InputEvent::typed("8"));
        press(player, "main_btn");
        watch(120);
        press(player, "choose_dwarves");
        watch(10);
        press(player, "play");
        constexpr int ENOUGH = 10'000;
        // Gives up after 10'000 frames, which is at least ten seconds of sleeping. The frames
        // count towards the longest, the sleep between them doesn't.
        for (int i = 0; i < ENOUGH && !stage.player().city().active(); ++i) {
            watch(1);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));  // pictures are read meanwhile
        }
        if (!stage.player().city().active()) state.SkipWithError("he never came there");
        watch(120);
        state.SetIterationTime(longest);
    }
    state.SetLabel("<=10ms");
}

// The first time, pictures are read. What the renderer then prepares for itself doesn't count.
void first_way_into_the_city(benchmark::State& state) {
    go_into_the_city(state, [] {
        const double worked = work_in_frame([] {});
        // Still drawn, so that the renderer does its preparing, but after the time was taken.
        app().canvas.draw(frames::now());
        return worked;
    });
}
// One iteration and one repetition, even if the command line asks for more: a second run would
// find the pictures read.
BENCHMARK(first_way_into_the_city)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(1)
    ->Repetitions(1);

// The parameter's type picks the `frame_time` that takes no arguments.
void way_into_the_city(benchmark::State& state) { go_into_the_city(state, &frame_time); }
BENCHMARK(way_into_the_city)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
