/*
 * Finds the HUD's share of a frame by subtraction: the median frame with its parts shown, less the
 * median with them hidden, plus the mean time of the HUD's own pass. Another benchmark sets frames
 * after a `touch` against frames at rest, and the last one puts the map with a selected march
 * behind the HUD. One iteration is enough for each, as it already spans dozens of frames.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "benches/screens/town.h"
#include "content/heroes.h"
#include "engine/work_time.h"
#include "game/march/actions.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/safe_area.h"

// What the HUD costs beside what lies behind it, in our own time.

namespace {

constexpr int FRAMES = 31;

/// The usual frame of many, whatever else the machine did meanwhile.
template <class Change>
double usual_frame(Change change) {
    std::vector<double> times;
    for (int i = 0; i < FRAMES; ++i) times.push_back(frame_time(change));
    // Puts in place only the element that sorting would leave at index 31 / 2 = 15, with 15 times
    // on either side. An even count would have no such middle.
    std::ranges::nth_element(times, times.begin() + FRAMES / 2);
    return times[FRAMES / 2];
}
double usual_frame() {
    return usual_frame([] {});
}

/// The work of the HUD in an average frame: some of it is done only now and then.
double work_of_hud() {
    double sum = 0;
    for (int i = 0; i < FRAMES; ++i) {
        frame_time();
        const double before = work_time();
        town().screen.hud_parts().pass();
        sum += work_time() - before;
    }
    // A median would lose rare work: 0.31 ms done in one frame of 31 gives a mean of 0.01 and a
    // median of 0.
    return sum / FRAMES;
}

/// What these parts of it add to a frame.
double cost_of(std::initializer_list<Control*> parts) {
    const double with = usual_frame();
    for (Control* const part : parts) part->item().set_visible(false);
    const double without = usual_frame();
    for (Control* const part : parts) part->item().set_visible(true);
    // Work done whether the parts are shown or not cancels out in the difference, so the pass is
    // added apart. Noise can turn the difference around: 2.00 with and 2.03 without count as 0,
    // not as -0.03.
    return std::max(0.0, with - without) + work_of_hud();
}

HudRoot& hud() { return town().screen.parts().hud; }

void hud_at_rest(benchmark::State& state) {
    const SmallWindow small;
    usual_frame();
    for (auto _ : state) state.SetIterationTime(cost_of({&hud()}));
    state.SetLabel("<=0.1ms");
}
BENCHMARK(hud_at_rest)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

void hud_after_a_change(benchmark::State& state) {
    const SmallWindow small;
    const double rest = usual_frame();
    for (auto _ : state)
        state.SetIterationTime(std::max(0.0, usual_frame([] { town().game().touch(); }) - rest));
    state.SetLabel("<=1ms");
}
BENCHMARK(hud_after_a_change)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

// Sends up to five marches, one for each hero of the race: the first attacks the camp nearest to
// home, the others move to open points. Returns once the front march is no longer on its way out,
// or none is left.
void send_armies() {
    GameState& game = town().game();
    const Troop foot{TroopType::infantry, 1};
    game.troops = {{foot, 50'000}};
    const MapObject* camp = nullptr;
    for (const MapObject* const object : game.kingdom->objects.of(ObjectKind::camp))
        if (!camp || object->at().distance(game.home_pos()) < camp->at().distance(game.home_pos()))
            camp = object;
    int sent = 0;
    for (const Hero* const hero : data().race_heroes(game.race)) {
        game.heroes[hero->id].level = 10;
        // Each march gets a point of its own: the second goes 10 to the side, the fifth 16. The
        // first has a camp for its target and leaves this unused.
        const OrderPoint to = game.home_pos() + Vec2{8.0 + 2 * sent, 3};
        if (sent == 0)
            action::send_march(game, camp->id, Army{{foot, 400}}, OrNone<HeroId>(hero->id),
                               MarchKind::attack);
        else
            action::send_march(game, MarchTarget(), Army{{foot, 400}}, OrNone<HeroId>(hero->id),
                               MarchKind::move, to);
        if (++sent == 5) break;
    }
    while (!game.marches.empty() && game.marches.front().phase == MarchPhase::out) town().wait(1, 1);
}

void hud_beside_the_map(benchmark::State& state) {
    const SmallWindow small;
    send_armies();
    GameState& game = town().game();
    town().screen.show_screen(View::map);
    town().screen.parts().map.select({game.marches.front().id});
    usual_frame();
    for (auto _ : state) state.SetIterationTime(cost_of({hud().find("queue_box"), hud().find("guide")}));
    state.SetLabel("<=0.2ms");
    // The player is shared, and later benchmarks expect the city on the screen.
    town().screen.show_screen(View::city);
}
BENCHMARK(hud_beside_the_map)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
