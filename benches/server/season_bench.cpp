#include <benchmark/benchmark.h>

#include "benches/server/large_kingdom.h"
#include "game/march/battle_report.h"
#include "game/march/reports.h"
#include "game/season/events.h"
#include "game/season/pass.h"
#include "protocol/messages.h"
#include "server/season/live_view.h"

namespace {

constexpr int PLAYERS = 1600;
constexpr std::int64_t WEEK = live::EPOCH + 3 * live::CYCLE;  ///< the last one of a pass

/// Everybody has points, and a way to go in the pass.
void let_all_win(Realm& realm) {
    for (GameState* const player : realm.players()) {
        Report report{
            .kind = ReportKind::player, .side = ReportSide::attack, .time = realm.now(), .win = true};
        report.battle.emplace().foe_dead = 500;
        rules::add_report(*player, std::move(report));
    }
    realm.play(realm.now() + 2);
}

/// It is the last day of a tournament, in the middle of the war, and everybody takes part.
Realm& tournament() {
    static const std::unique_ptr<Realm> realm = [] {
        auto made = large_kingdom(PLAYERS, WEEK - DAY_S);
        let_all_win(*made);
        return made;
    }();
    return *realm;
}

/// What the kingdom's services do in a second in which nothing is new.
void quiet_services(benchmark::State& state) {
    Realm& realm = tournament();
    for (auto _ : state)
        for (const auto& service : realm.services()) service->second(realm.now());
    state.SetLabel("<=0.3ms");
}

/// What is told in a second of 1600 connections.
void live_messages(benchmark::State& state) {
    constexpr std::size_t PERIOD = 5;
    Realm& realm = tournament();
    std::size_t bytes = 0, count = 0;
    for (auto _ : state) {
        state.PauseTiming();
        realm.play(realm.now() + 1);
        state.ResumeTiming();
        for (std::size_t i = count++ % PERIOD; i < PLAYERS; i += PERIOD)
            bytes += message_text(live_view(realm, *realm.players()[i])).size();
    }
    state.counters["KB_each"] =
        static_cast<double>(bytes) / static_cast<double>(count * PLAYERS / PERIOD) / 1000;
    state.SetLabel("<=5ms");
}

/// The second in which an event ends, and with it whatever has the same last day.
void turn(benchmark::State& state, std::int64_t at) {
    auto realm = large_kingdom(PLAYERS, at - 20);
    let_all_win(*realm);
    realm->play(at - 1);
    for (auto _ : state) realm->play(at);
    state.SetLabel("<=500ms");
}
void season_ends(benchmark::State& state) { turn(state, WEEK + live::CYCLE); }
void undead_rise(benchmark::State& state) { turn(state, WEEK + 3 * DAY_S); }
void undead_leave(benchmark::State& state) { turn(state, WEEK + 5 * DAY_S); }

}  // namespace

BENCHMARK(quiet_services)->Unit(benchmark::kMillisecond);
BENCHMARK(live_messages)->Unit(benchmark::kMillisecond)->Iterations(50);
BENCHMARK(season_ends)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(undead_rise)->Unit(benchmark::kMillisecond)->Iterations(1);
BENCHMARK(undead_leave)->Unit(benchmark::kMillisecond)->Iterations(1);
