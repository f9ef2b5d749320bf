/*
 * Times the work that heroes cause: entering a battle, opening ten chests and adding up power. All
 * three use the one shared month-old player, so whatever a call changes in him stays for the next
 * iteration.
 */
#include <benchmark/benchmark.h>

#include "base/digest.h"
#include "benches/game/player.h"
#include "game/heroes/forces.h"
#include "game/heroes/summons.h"

namespace {

void army_enters_battle(benchmark::State& state) {
    const Player& one = month_old_player();
    for (auto _ : state) {
        BattleForce force;
        rules::add_squad(one.state, force, one.army, "edgar", "konrad", 0, "m1");
        benchmark::DoNotOptimize(force);
    }
    state.SetLabel("<=5us");
}
BENCHMARK(army_enters_battle)->Unit(benchmark::kMicrosecond);

void ten_chests(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(rules::summon(month_old_player().state, Chest::gold, 10));
    state.SetLabel("<=20us");
}
/// As many digests as ten heroes take.
void ten_chests_baseline(benchmark::State& state) {
    // With SHA-256's padding, 90 bytes fill two blocks of 64. The 20 digests come to two for each
    // of ten heroes.
    const std::string text(90, 'x');
    for (auto _ : state)
        for (int i = 0; i < 20; ++i) benchmark::DoNotOptimize(digest::sha256(text));
}
BENCHMARK(ten_chests)->Unit(benchmark::kMicrosecond);
BENCHMARK(ten_chests_baseline)->Unit(benchmark::kMicrosecond);

void power(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(rules::power(month_old_player().state));
    state.SetLabel("<=1us");
}
BENCHMARK(power)->Unit(benchmark::kMicrosecond);

}  // namespace
