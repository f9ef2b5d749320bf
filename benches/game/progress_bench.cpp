/*
 * Times the questions that the HUD asks after a change, put to the shared month-old player. The
 * badges are added up into one number, then come the healing quest, the progress of the current
 * quest and the shop offers.
 */
#include <benchmark/benchmark.h>

#include "benches/game/player.h"
#include "game/heroes/heroes.h"
#include "game/heroes/talents.h"
#include "game/progress/activity.h"
#include "game/progress/guidance.h"
#include "game/progress/login.h"
#include "game/progress/rookie.h"
#include "game/progress/shop.h"

namespace {

int badges(const GameState& player) {
    int count = rules::daily_available(player) + rules::streak_now(player) + rules::activity_ready(player) +
                rules::rookie_ready(player) + rules::heroes_ready(player);
    // A hero adds one if he has talent points left to spend, however many they are.
    for (const auto& [id, record] : player.heroes)
        count += rules::talent_points(player, id) > rules::talent_used(player, id);
    // The chapter is dereferenced unchecked, so the player must have a current one.
    for (const QuestTask& task : rules::current_chapter(player)->tasks)
        count += rules::can_claim_quest(player, task.id);
    return count;
}

/// All that the HUD asks after each change: badges, the task that it shows, and the day's offers.
void hud_asks_again(benchmark::State& state) {
    GameState& player = month_old_player().state;
    // Written to the shared player, so it stays set after this benchmark.
    player.chapter = 5;
    for (auto _ : state) {
        benchmark::DoNotOptimize(badges(player));
        benchmark::DoNotOptimize(rules::heal_quest_on(player));
        benchmark::DoNotOptimize(rules::quest_progress(player, *rules::current_quest(player)));
        benchmark::DoNotOptimize(rules::shop_offers(player));
    }
    state.SetLabel("<=10us");
}
BENCHMARK(hud_asks_again)->Unit(benchmark::kMicrosecond);

}  // namespace
