/*
 * Times the rebuilding of the windows for reports, marches and the army, and the work behind one
 * move of a slider. veteran() fills the town's player with troops and reports once, and the open_
 * functions bring up one window each for that shared player. rebuild() renews the window's
 * contents in every timed frame, while rebuild_bare() makes as many empty controls for comparison.
 * Each measurement closes its windows at the end, so the next one starts without them.
 */
#include <benchmark/benchmark.h>

#include "benches/screens/town.h"
#include "engine/slider.h"
#include "game/march/reports.h"
#include "kingdom/kingdom.h"
#include "screens/windows/army/list.h"

// What the windows of armies cost in our own time, at their fullest.

namespace {

constexpr Troop FOOT{TroopType::infantry, 1}, ARCHER{TroopType::archer, 1};

/// A fight of 160 seconds, with 110 skills.
Report long_fight(GameState& game) {
    // Fills in nearly every part that a report can show, so that its window has the most to build.
    // The replay is made up by formula and not fought, so it is the same every time.
    constexpr int SECONDS = 160, EVENTS = 110;
    Report report{.kind = ReportKind::ai,
                  .side = ReportSide::attack,
                  .title = "Поражение: Железная Кузня",
                  .time = game.now(),
                  .target = "Железная Кузня",
                  .exp = 300,
                  .loss_kind = LossKind::half};
    report.light = {{FOOT, 50}, {ARCHER, 20}};
    BattleReport battle{.seconds = SECONDS, .why = BattleEnd::rout, .key_moment = "Лучники решили бой."};
    battle.enemy = {.kind = ObjectKind::ai, .name = "Железная Кузня", .level = 5, .race = Race::dwarves};
    for (const TroopType type : TROOP_TYPES) {
        battle.troops_me.push_back(
            {.key = {type, 2}, .initial = 1000, .wounded = 400, .dead = 100, .left = 450});
        battle.troops_enemy.push_back({.key = {type, 2}, .initial = 2000, .dead = 900, .left = 1100});
    }
    battle.taken = battle.dealt = 1e6;
    // Both ends count, which makes 161 frames. Our troops fall from 6,000 to 2,800 and the enemy's
    // from 12,000 to 7,200, so neither curve is flat or reaches zero.
    for (int t = 0; t <= SECONDS; ++t)
        battle.replay.frames.push_back({.second = t,
                                        .troops_a = 6000.0 - 20 * t,
                                        .troops_b = 12'000.0 - 30 * t,
                                        .extras_a = {.crit = t % 3},
                                        .extras_b = {.crit = t % 4}});
    // One skill per second, with the sides taking turns: even seconds are b's, odd ones a's. That
    // is 55 each, the number of casts given below.
    for (int i = 0; i < EVENTS; ++i) {
        BattleEvent event{
            .second = i, .side = i % 2 ? SideKey::a : SideKey::b, .who = "Эдгар", .name = "Удар щитом"};
        event.text = "Эдгар: «Удар щитом» — задело 3 отряда, урон 12 345";
        // area is empty until emplace() makes it; only then can its targets be set.
        event.area.emplace();
        event.area->targets = {{0, 4000}, {1, 4000}, {2, 4000}};
        battle.replay.events.push_back(std::move(event));
    }
    battle.units = {{.name = "Пехота"}, {.name = "Лучники"}, {.name = "Маги"}};
    battle.skills_me = battle.skills_enemy = {
        {.hero = "Эдгар", .skill = "Удар щитом", .casts = 55, .damage = 600'000, .best = 3}};
    battle.counters_me = battle.counters_enemy = {{{TroopType::infantry, TroopType::cavalry}, 5000}};
    report.battle = std::move(battle);
    return report;
}

// The town's player is changed on the first call only. As many reports are added as the rules name
// for the most, so the list is at its longest. The 5,000 foot soldiers leave room for the slider
// in move_slider(), which goes just past 2,000.
dev::Player& veteran() {
    static dev::Player& player = []() -> dev::Player& {
        dev::Player& made = town();
        GameState& game = made.game();
        game.troops = {
            {FOOT, 5000}, {ARCHER, 5000}, {{TroopType::cavalry, 2}, 900}, {{TroopType::mage, 3}, 300}};
        for (std::size_t i = 0; i < rules::MOST_REPORTS; ++i) rules::add_report(game, long_fight(game));
        return made;
    }();
    return player;
}

// Of two camps equally near, the first stays. The kingdom must have at least one, since the result
// is read without a check.
Id nearest_camp() {
    const GameState& game = veteran().game();
    const MapObject* found = nullptr;
    for (const MapObject* const camp : game.kingdom->objects.of(ObjectKind::camp))
        if (!found || camp->at().distance(game.home_pos()) < found->at().distance(game.home_pos()))
            found = camp;
    return found->id;
}

// These take no arguments, so that they can be given to the templates below as a parameter.
void open_reports() { veteran().windows().open(window::reports); }
void open_army() { veteran().windows().open(window::army); }
void open_march() { veteran().windows().open(window::march, nearest_camp(), MarchKind::attack, Vec2()); }
/// All unfolded.
void open_long_report() {
    // The window must be open before its body can be found. keep() returns a reference, and
    // setting it to true marks the part as unfolded, so that later rebuilds make its contents,
    // too.
    veteran().windows().open(window::report, veteran().game().reports.front().id);
    Body& body = *veteran().windows().window()->all<Body>().front();
    for (const char* const part : {"course", "skill1", "skill2"}) body.keep(part, true) = true;
}

template <void (*OPEN)()>
void rebuild(benchmark::State& state) {
    // The 30 frames let the window finish opening, so that the timed ones hold little but the
    // renewal. The body is looked up inside the timed call and so is part of the figure. small
    // lasts until the function returns.
    const SmallWindow small;
    OPEN();
    for (int i = 0; i < 30; ++i) frame_time();
    for (auto _ : state)
        state.SetIterationTime(
            frame_time([] { veteran().windows().window()->all<Body>().front()->renew(); }));
    veteran().windows().close_all();
    state.SetLabel("<=4ms");
}

/// As many bare controls.
template <void (*OPEN)()>
void rebuild_bare(benchmark::State& state) {
    // Opens the real window only to count its controls after one frame, then closes it so that
    // they don't add to the time. Clearing the old controls is timed along with making the new
    // ones, as a renewal has to do both.
    const SmallWindow small;
    OPEN();
    frame_time();
    const std::size_t count = veteran().windows().window()->all().size();
    veteran().windows().close_all();
    Control& layer = veteran().app.controls.add_layer(4);
    Column& column = layer.add<Column>();
    for (auto _ : state)
        state.SetIterationTime(frame_time([&] {
            column.clear();
            for (std::size_t i = 0; i < count; ++i) column.add<Control>();
        }));
    // Takes the column along, so nothing of this layer is left for the next measurement.
    layer.remove();
}

// The names are set by hand because the reporter finds a baseline by its ending: rebuild_march
// goes with rebuild_march_baseline. The templates' own names wouldn't end that way. The last line
// has no semicolon, so each use brings its own.
#define WINDOW_BENCHMARK(window)               \
    BENCHMARK(rebuild<&open_##window>)         \
        ->Name("rebuild_" #window)             \
        ->UseManualTime()                      \
        ->Unit(benchmark::kMillisecond);       \
    BENCHMARK(rebuild_bare<&open_##window>)    \
        ->Name("rebuild_" #window "_baseline") \
        ->UseManualTime()                      \
        ->Unit(benchmark::kMillisecond)
WINDOW_BENCHMARK(reports);
WINDOW_BENCHMARK(long_report);
WINDOW_BENCHMARK(march);
WINDOW_BENCHMARK(army);

/// Until army, load, time and chances show where it stands.
void move_slider(benchmark::State& state) {
    // Every frame gets another count, so nothing can be skipped as unchanged: 100, 107 and so on
    // up to 2,004, the first above 2,000, then 100 again. on_change is called directly, so the
    // slider's own handling of the pointer isn't in the time. The slider is looked up once, which
    // holds as long as the window keeps that control.
    const SmallWindow small;
    open_march();
    for (int i = 0; i < 30; ++i) frame_time();
    Slider& slider = *veteran().seen<Slider>("slider_infantry:1");
    double count = 100;
    for (auto _ : state)
        state.SetIterationTime(frame_time([&] {
            count = count > 2000 ? 100 : count + 7;
            slider.on_change(count);
        }));
    veteran().windows().close_all();
    state.SetLabel("<=1ms");
}
BENCHMARK(move_slider)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
