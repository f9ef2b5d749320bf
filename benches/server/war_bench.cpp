#include <benchmark/benchmark.h>

#include <ctime>

#include "benches/server/large_kingdom.h"
#include "server/answers.h"
#include "server/war/war.h"
#include "server/war/war_map.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1};
const std::int64_t WAR_ENDS = war::season_at(1'800'000'000).war_end;

bool move_in(Realm& realm, GameState& player) {
    player.marches.clear();
    return realm.service<War>()->move_in(player).ok;
}

/// Half an hour before the war ends, 300 of 1,600 players are there, and some more have soldiers in the holy
/// places.
Realm& at_war() {
    static const std::unique_ptr<Realm> realm = [] {
        auto made = large_kingdom(1600, WAR_ENDS - 1800);
        for (GameState* const player : made->players().first(300)) move_in(*made, *player);
        War& war = *made->service<War>();
        std::vector<Id> shrines;
        for (const MapObject* const shrine : made->war->kingdom.objects.of(ObjectKind::shrine))
            shrines.push_back(shrine->id);
        for (std::size_t i = 0; i < 350; ++i) {
            GameState& player = *made->players()[i];
            const Id shrine = shrines[i % shrines.size()];
            made->war->kingdom.objects.change(shrine,
                                              [&](MapObject& held) { held.owner = war.camp_of(player); });
            made->service<Camps>()->score_player(player.uid, static_cast<std::int64_t>(i));
            garrisons::put_in(*made, player, shrine, Army{{FOOT, 100}});
        }
        made->play(made->now() + 5);
        return made;
    }();
    return *realm;
}

/// What the war adds to a second in which nothing is new.
void war_at_rest(benchmark::State& state) {
    Realm& realm = at_war();
    for (auto _ : state) {
        realm.clock.freeze(static_cast<double>(realm.now() + 1));
        realm.service<Camps>()->second(realm.now());
        realm.service<War>()->second(realm.now());
    }
    state.SetLabel("<=100us");
}

/// The war's part of the messages that 320 players get in one second.
void war_news(benchmark::State& state) {
    constexpr std::size_t ONLINE = 320;
    Realm& realm = at_war();
    const War& war = *realm.service<War>();
    std::size_t bytes = 0;
    for (auto _ : state) {
        realm.clock.freeze(static_cast<double>(realm.now() + 1));
        for (const GameState* const player : realm.players().first(ONLINE)) {
            LiveView view;
            war.show_season(*player, view);
            bytes += json::text(view, Form::wire).size();
        }
    }
    state.counters["KB"] =
        static_cast<double>(bytes) / static_cast<double>(state.iterations()) / ONLINE / 1000;
    state.SetLabel("<=2ms");
}

/// Cities move to the war until its land is full: the longest that one of them takes.
void war_fills_up(benchmark::State& state) {
    const std::unique_ptr<Realm> realm = large_kingdom(600);
    const auto seconds = [] { return static_cast<double>(std::clock()) / CLOCKS_PER_SEC; };
    double longest = 0;
    int cities = 0;
    for (auto _ : state) {
        for (GameState* const player : realm->players()) {
            const double start = seconds();
            const bool has_room = move_in(*realm, *player);
            longest = std::max(longest, seconds() - start);
            if (!has_room) break;
            ++cities;
        }
        state.SetIterationTime(longest);
    }
    state.counters["cities"] = cities;
    state.SetLabel("<=50ms >=300cities");
}

/// The second in which the war ends for 300 cities. Nothing is left of it for others.
void war_ends(benchmark::State& state) {
    Realm& realm = at_war();
    realm.play(WAR_ENDS - 1);
    for (auto _ : state) realm.play(realm.now() + 1);
    state.SetLabel("<=500ms");
}

}  // namespace

BENCHMARK(war_at_rest)->Unit(benchmark::kMicrosecond)->Iterations(1200)->Repetitions(1);
BENCHMARK(war_news)->Unit(benchmark::kMillisecond)->Iterations(50)->Repetitions(1);
BENCHMARK(war_fills_up)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(1);
BENCHMARK(war_ends)->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(1);
