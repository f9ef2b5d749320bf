/*
 * Times the chat and the windows of alliance, ranks and events for one member of a full alliance.
 * `member` settles him on the stage that `town` shares, so nothing here asks for `town`.
 * Benchmarks call `member` or `fill_chat` before they shrink the window, open what they measure
 * and mostly let frames pass until it is at rest. Then they take the longest frame, the single
 * frame of a refill, or what a change adds to a quiet frame.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "benches/screens/town.h"
#include "engine/device.h"
#include "engine/text_field.h"
#include "screens/dev/allies.h"
#include "screens/dev/kingdom_news.h"
#include "screens/windows/alliance/list.h"
#include "screens/windows/chat/chat_panel.h"
#include "screens/windows/ranks/list.h"
#include "screens/windows/season/list.h"

// What it costs to talk with others and to look at them, at its fullest. The file's name lets it come last,
// as `town` wants it.

namespace {

/// A member of an alliance of fifty, in a kingdom that tells all there is.
dev::Player& member() {
    static dev::Player& player = []() -> dev::Player& {
        dev::Player& made = stage().settle();
        dev::join(stage(), dev::full_alliance());
        dev::serve_all_boards(stage().kingdom, made.game());
        // The boards and the alliance are in place before these frames, so pictures asked for
        // meanwhile are read here and not within a measurement.
        for (int i = 0; i < 60; ++i) frame_time();
        while (Texture::any_loading() || Texture::any_arriving()) frame_time();
        return made;
    }();
    return player;
}

// Serves as plain waiting too, wherever its result is dropped.
double longest_of(int frames) {
    double longest = 0;
    for (int i = 0; i < frames; ++i) longest = std::max(longest, frame_time());
    return longest;
}

ChatPanel& chat() { return member().screen.parts().chat; }

void fill_chat() {
    member();
    // The kingdom keeps its lines between benchmarks, so only the first caller has to fill the
    // room.
    if (stage().kingdom.history(ChatRoom::world).empty()) dev::talk_much(stage().kingdom);
}

void chat_opens(benchmark::State& state) {
    fill_chat();
    const SmallWindow small;
    for (auto _ : state) {
        const double first = frame_time([] { chat().open(); });
        state.SetIterationTime(std::max(first, longest_of(30)));
        chat().close();
        // Lets the closing run out, or it would fall into the next iteration's first frame.
        longest_of(10);
    }
    state.SetLabel("<=4ms");
}
BENCHMARK(chat_opens)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

void chat_keyboard_comes(benchmark::State& state) {
    fill_chat();
    const SmallWindow small;
    for (auto _ : state) {
        chat().open();
        longest_of(30);
        // Half of the small window, 180 / 2 = 90. The device is shared by all, so the height must
        // go back to 0 before the chat closes and others measure.
        device().keyboard_height = app().window.height() / 2.0;
        state.SetIterationTime(longest_of(10));
        device().keyboard_height = 0;
        longest_of(10);
        chat().close();
    }
    state.SetLabel("<=4ms");
}
BENCHMARK(chat_keyboard_comes)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(10);

/// Each time beyond a frame in which nothing happens.
void chat_changes(benchmark::State& state, void (*change)()) {
    fill_chat();
    const SmallWindow small;
    chat().open();
    longest_of(30);
    for (auto _ : state) {
        // The smallest of three, so that one disturbed frame doesn't raise the level of rest and
        // hide the cost of the change.
        const double rest = std::min({frame_time(), frame_time(), frame_time()});
        const double busy = std::max(frame_time(change), frame_time());
        // With 1.0 ms at rest and 1.3 ms busy this reports 0.3; a busy frame that happens to be
        // quicker counts as 0.
        state.SetIterationTime(std::max(0.0, busy - rest));
    }
    chat().close();
    state.SetLabel("<=0.5ms");
}
void hear_line() { stage().kingdom.talk(ChatRoom::world, {.text = "Кто идёт на тролля?", .ruler = "Мира"}); }
void type_letter() {
    TextField& field = *member().seen<TextField>("chat_text");
    // This runs inside the timed frame. While the field keeps its focus, only the first letter
    // pays for getting it.
    if (!field.has_focus()) field.focus();
    app().controls.handle(InputEvent::typed("Щ"));
}
BENCHMARK_CAPTURE(chat_changes, line_arrives, &hear_line)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);
BENCHMARK_CAPTURE(chat_changes, letter_typed, &type_letter)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);

// Times only the renewing of the content: the first `Body` of the open window is renewed within
// the measured frame, without a `touch` of the game. Whatever `open` shows must therefore contain
// a `Body`.
void refill(benchmark::State& state, void (*open)(WindowLayer&)) {
    member();
    const SmallWindow small;
    open(member().windows());
    longest_of(60);
    for (auto _ : state)
        state.SetIterationTime(frame_time([] { member().windows().window()->all<Body>().front()->renew(); }));
    member().windows().close_all();
    state.SetLabel("<=2ms");
}
void open_alliance(WindowLayer& windows) { windows.open(window::alliance); }
void open_ranks(WindowLayer& windows) { windows.open(window::ranks, std::optional(Ranking::power)); }
BENCHMARK_CAPTURE(refill, fifty_members, &open_alliance)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);
BENCHMARK_CAPTURE(refill, hundred_places, &open_ranks)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);

/// The kingdom's events on one of their tabs.
template <EventsTab TAB>
void open_events(WindowLayer& windows) {
    // The kingdom gets its news and its answer before the window opens, for all tabs alike,
    // whichever is shown. With the tab as a template argument each version is a plain function
    // that `refill` can take.
    StandIn& kingdom = stage().kingdom;
    const std::int64_t now = member().game().now();
    // Replaces the news as a whole, so points added by an earlier benchmark are gone.
    kingdom.seen.live = {.event = dev::news::event(EventKind::power, now),
                         .season = dev::news::pass(now, 1250, 7),
                         .war = dev::news::war(now, WarPhase::war)};
    kingdom.answer(request::arena, dev::news::arena(*kingdom.city()));
    windows.open(window::events, TAB);
}
BENCHMARK_CAPTURE(refill, blood_week, &open_events<EventsTab::event>)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);
BENCHMARK_CAPTURE(refill, season_pass, &open_events<EventsTab::pass>)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);
BENCHMARK_CAPTURE(refill, war, &open_events<EventsTab::war>)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);
BENCHMARK_CAPTURE(refill, arena, &open_events<EventsTab::arena>)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(60);

/// Every few seconds, whatever the player does.
void news_of_the_war_come(benchmark::State& state) {
    member();
    const SmallWindow small;
    open_events<EventsTab::war>(member().windows());
    longest_of(60);
    for (auto _ : state) {
        const double first = frame_time([] {
            // Relies on `open_events` having set a war. One more point makes each message differ
            // from the one before.
            ++stage().kingdom.seen.live.war->pts;
            stage().kingdom.live_changed();
        });
        // The news may reach the window only a frame later, so the longer of the two frames
        // counts.
        state.SetIterationTime(std::max(first, frame_time()));
    }
    member().windows().close_all();
    state.SetLabel("<=4ms");
}
BENCHMARK(news_of_the_war_come)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(60);

}  // namespace
