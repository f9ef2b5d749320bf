/*
 * Times windows of heroes, items and shop for a player who owns plenty of everything. For each
 * entry of `WINDOWS` it registers a rebuild after a `touch`, and a baseline that fills a column
 * with as many bare controls. Entries reach their window by real touches, with `settle` waiting
 * for pictures before a press. Two benchmarks stand apart: opening the unread faces, which has to
 * run first, and typing into the card search.
 */
#include <benchmark/benchmark.h>

#include "benches/screens/town.h"
#include "content/heroes.h"
#include "engine/text_field.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_hall.h"
#include "kit/sprites.h"
#include "screens/windows/heroes/list.h"

namespace {

constexpr int FRAMES = 40;  ///< that are measured of each window

/// A player who owns all that there is.
dev::Player& collector() {
    // Runs once, at the first call. Later calls return the same player as he is by then, so
    // whatever a benchmark spends is not filled up again.
    static dev::Player& player = []() -> dev::Player& {
        dev::Player& owner = town();
        GameState& game = owner.game();
        for (const Hero& hero : data().heroes) game.heroes[hero.id] = {.level = 20, .stars = 2, .shards = 15};
        for (const Artifact& artifact : data().artifacts) game.artifacts[artifact.id] = 2;
        for (const SkillCard& card : data().cards) game.skills[card.id] = {2, 15};
        game.hero_tokens[Rarity::epic] = 12;
        game.gems = 500;
        game.daily.summon.gold_keys = game.daily.summon.scrolls = 10'000;
        game.daily.summon.books = 9;
        game.touch();
        return owner;
    }();
    return player;
}

/// Until all pictures of a new window are there and it takes fingers.
void settle() {
    // A frame passes before the first question, so a window opened just now has had its chance to
    // ask for pictures.
    do frame_time();
    while (Texture::any_loading() || Texture::any_arriving() || !collector().windows().takes_fingers());
    for (int i = 0; i < 10; ++i) frame_time();
}

/// Without waiting, as a player's finger does it between two frames.
void press(std::string_view name) {
    Control* const control = collector().seen(name);
    if (!control) throw std::logic_error("nobody sees " + std::string(name));
    // Taken once for both events: the release lands where the press did, even if the frame between
    // them moves the control or removes it.
    const Vec2 at = control->on_canvas().center();
    for (const auto kind : {InputEvent::Kind::PRESS, InputEvent::Kind::RELEASE}) {
        collector().app.controls.handle(InputEvent::touch(kind, at));
        frame_time();
    }
}

// Must come first: afterwards the faces are known.
void open_20_unread_faces(benchmark::State& state) {
    const SmallWindow small;
    collector();
    // The changes that `collector` made are worked off here, before the timing starts.
    for (int i = 0; i < 10; ++i) frame_time();
    for (auto _ : state) {
        double longest = frame_time([] { collector().windows().open(window::avatar); });
        do longest = std::max(longest, frame_time());
        while (Texture::any_loading() || Texture::any_arriving());
        state.SetIterationTime(longest);
    }
    collector().windows().close();
    state.SetLabel("<=8ms");
}
BENCHMARK(open_20_unread_faces)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

struct Window {
    const char* name;
    void (*open)();
};

// Without a slot only the tab is pressed. There is no `settle` after the last press, so a caller
// has to wait before it measures or looks for controls.
void open_hero(const char* tab, const char* slot = nullptr) {
    collector().windows().open(window::heroes, HeroId("edgar"));
    settle();
    press(tab);
    // The window remembers a slot that was chosen before.
    if (slot && !collector().seen("SkillSearch")) press(slot);
}

// Lambdas without captures become plain function pointers, which lets the table be constexpr. An
// entry settles only before a press of its own; both benchmarks settle again after `open`.
constexpr Window WINDOWS[] = {
    {"hero", [] { open_hero("HeroTab_info"); }},
    {"cards", [] { open_hero("HeroTab_skills", "SkillSlot1"); }},
    {"talents", [] { open_hero("HeroTab_talents"); }},
    {"ten_chests",
     [] {
         collector().windows().open(window::summon, Chest::gold);
         settle();
         press("SummonTen");
     }},
    {"ten_cards",
     [] {
         collector().windows().open(window::summon, std::nullopt);
         settle();
         press("SummonTab_skills");
         press("SkillSummon10");
     }},
    {"items", [] { collector().windows().open(window::items); }},
    {"shop", [] { collector().windows().open(window::shop, ShopTab::shop); }},
    {"vip", [] { collector().windows().open(window::shop, ShopTab::vip); }},
    {"profile", [] { collector().windows().open(window::profile, std::nullopt); }},
    {"avatar", [] { collector().windows().open(window::avatar); }},
};

void rebuild(benchmark::State& state, const Window& window) {
    const SmallWindow small;
    window.open();
    settle();
    for (auto _ : state) {
        // The call itself stays outside the timing; only the frame after it is measured.
        collector().game().touch();
        state.SetIterationTime(frame_time());
    }
    collector().windows().close_all();
    state.SetLabel("<=4ms");
}

/// As many bare controls.
void rebuild_baseline(benchmark::State& state, const Window& window) {
    const SmallWindow small;
    window.open();
    settle();
    // Has to be counted while the window is still open; only the number outlives `close_all`.
    const std::size_t count = collector().windows().window()->all().size();
    collector().windows().close_all();
    Control& layer = collector().app.controls.add_layer(4);
    Column& column = layer.add<Column>();
    for (auto _ : state) {
        state.SetIterationTime(frame_time([&] {
            // Clearing is timed too, so from the second round on the baseline pays for removing
            // the old controls as well as for making new ones.
            column.clear();
            for (std::size_t i = 0; i < count; ++i) column.add<Control>();
        }));
    }
    // The layer belongs to the app, which lives on, and would otherwise take part in the frames of
    // later benchmarks.
    layer.remove();
}

// Exists for its initializer, which registers the benchmarks before `main`. Initializers of one
// file run from top to bottom, so these come after the unread faces and before the card search.
const bool ALL_WINDOWS = [] {
    for (const Window& window : WINDOWS) {
        const std::string name = std::string("rebuild_") + window.name;
        benchmark::RegisterBenchmark(name.c_str(), rebuild, window)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond)
            ->Iterations(FRAMES);
        benchmark::RegisterBenchmark((name + "_baseline").c_str(), rebuild_baseline, window)
            ->UseManualTime()
            ->Unit(benchmark::kMillisecond)
            ->Iterations(FRAMES);
    }
    return true;
}();

void type_into_card_search(benchmark::State& state) {
    const SmallWindow small;
    open_hero("HeroTab_skills", "SkillSlot1");
    settle();
    TextField& field = *collector().seen<TextField>("SkillSearch");
    field.focus();
    for (int i = 0; auto _ : state) {
        // Emptied before the 8th, 16th and 24th letter and so on, which keeps the text at eight
        // letters or fewer: the 15th makes eight, the 16th starts again at one.
        if (++i % 8 == 0) field.set_text("");
        state.SetIterationTime(frame_time([] { collector().app.controls.handle(InputEvent::typed("о")); }));
    }
    collector().windows().close_all();
    state.SetLabel("<=0.5ms");
}
BENCHMARK(type_into_card_search)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(FRAMES);

}  // namespace
