/*
 * Times one second of game for 1600 players who share a kingdom, once with three marches each and
 * once with none, so that the difference is what marches and the bands near them cost. A further
 * benchmark estimates a single pursuit. The clock stands still, and the tick is handed its time
 * instead. Kingdom, grid and clock are made on first use and then shared by the benchmarks.
 */
#include <benchmark/benchmark.h>

#include <deque>

#include "base/random.h"
#include "game/march/orders.h"
#include "game/march/routes.h"
#include "game/new_game.h"
#include "game/tick.h"
#include "kingdom/kingdom.h"
#include "nav/nav_grid.h"

namespace {

constexpr std::int64_t NOW = 1'800'000'000;
constexpr int PLAYERS = 1600;

GameClock& stopped_clock() {
    static GameClock clock;
    clock.freeze(NOW);
    return clock;
}

/// A kingdom in which two bands roam around each of its cities. They are beaten, so that marches go on.
Kingdom& kingdom() {
    static Kingdom kingdom(7, 1200, 2);
    return kingdom;
}

// Made from kingdom(), which is therefore complete first and destroyed after the grid.
NavGrid& grid() {
    static NavGrid grid(kingdom());
    return grid;
}

// Stays 100 cells away from each edge of the map, which is 1200 wide.
Vec2 some_cell(Random& random) {
    const double x = random.real(100, 1100);
    const double y = random.real(100, 1100);
    return {x, y};
}

void put_bands(Random& random, Vec2 home) {
    // Counts on across calls, so that bands of different players never share an id.
    static int bands = 0;
    for (int i = 0; i < 2; ++i) {
        MapObject band{
            .id = Id("band" + std::to_string(++bands)), .kind = ObjectKind::roam, .sub = "goblin_1"};
        const Vec2 at = home + Vec2::at_angle(random.real(0, math::TAU)) * random.real(7, 10);
        band.x = at.x, band.y = at.y;
        band.radius = 3, band.period = 300, band.phase = random.real(0, math::TAU);
        // The return lies 100,000 seconds ahead, far beyond the 1700 that are measured, so the
        // bands stay beaten.
        band.alive = false, band.respawn_at = NOW + 100'000;
        kingdom().objects.put(std::move(band));
    }
}

/// A march that is on its way for the next half hour, along a path with a corner every 25 cells.
March on_its_way(Random& random, Vec2 home, int number) {
    const Vec2 ahead = Vec2::at_angle(random.real(0, math::TAU));
    std::vector<Vec2> path{home};
    // Odd corners are turned by 0.1 and even ones lie straight ahead, which makes a zigzag. Leg 1
    // ends 25 cells from home, leg 2 at 50, and leg 12 at 300.
    for (int leg = 1; leg <= 12; ++leg) path.push_back(home + ahead.rotated(leg % 2 * 0.1) * (25 * leg));
    return {.id = Id("m" + std::to_string(number)),
            .kind = MarchKind::move,
            .troops = {{{TroopType::infantry, 1}, 500}},
            .from = home,
            .to = path.back(),
            .path = path,
            .start = NOW,
            .arrive = NOW + 1800};
}

void second_of_players(benchmark::State& state, int marches) {
    Random random(1);
    // A deque leaves its elements in place as it grows, so players are neither moved nor copied.
    std::deque<GameState> players;
    for (int i = 0; i < PLAYERS; ++i) {
        GameState& player = players.emplace_back(stopped_clock(), GameState::Mode::deciding);
        player.settle_on(kingdom(), grid());
        player.home_cell = some_cell(random);
        new_game(player, Race::humans);
        if (marches > 0) put_bands(random, *player.home_cell);
        for (int m = 1; m <= marches; ++m) player.marches.push_back(on_its_way(random, *player.home_cell, m));
    }
    std::int64_t now = NOW;
    for (auto _ : state) {
        // Each iteration is the next second, the first being NOW + 1.
        ++now;
        for (GameState& player : players) rules::tick(player, now);
    }
}

void second_of_marches(benchmark::State& state) {
    second_of_players(state, 3);
    state.SetLabel("<=2ms");
}
void second_of_marches_baseline(benchmark::State& state) { second_of_players(state, 0); }
// The marches arrive after 1800 seconds, so 1700 iterations end while all of them are still on
// their way. A count chosen by the library could run past that.
BENCHMARK(second_of_marches)->Unit(benchmark::kMillisecond)->Iterations(1700);
BENCHMARK(second_of_marches_baseline)->Unit(benchmark::kMillisecond);

/// How long an army would follow a band that walks 200 cells away.
void chase_eta(benchmark::State& state) {
    GameState player(stopped_clock(), GameState::Mode::deciding);
    player.settle_on(kingdom(), grid());
    player.home_cell = {600, 250};
    new_game(player, Race::humans);
    const Army army{{{TroopType::infantry, 1}, 500}};
    const MapObject band{
        .id = "far", .kind = ObjectKind::roam, .x = 800, .y = 250, .radius = 3.2, .period = 240};
    // The band goes into the shared kingdom for this benchmark alone and is taken out again after
    // the loop. The route is found once, outside the measured time.
    kingdom().objects.put(band);
    const Route route = rules::path_for(player, army, band.id, band.at());
    for (auto _ : state)
        benchmark::DoNotOptimize(rules::roam_chase_eta(player, band, route.points, army, {}));
    kingdom().objects.remove(band.id);
    state.SetLabel("<=5ms");
}
BENCHMARK(chase_eta)->Unit(benchmark::kMillisecond);

// Loads the tables while globals are initialised, before any benchmark runs. The path is relative,
// so the program must be started where "data" can be found.
[[maybe_unused]] const bool TABLES = (use_data(Data::load("data")), true);

}  // namespace
