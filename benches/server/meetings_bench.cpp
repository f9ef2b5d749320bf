/*
 * Measures seconds of a large kingdom at war beside those of one at peace, a rally's fight for a
 * fort, the fall of a wall, and a day played at once. at_war() places its armies in an order that
 * matters: first those that shall hold a city or stand in the field, then, once these have had a
 * minute to arrive, those that stay on their way, and last the hunters. Both kinds of second run
 * through play_second() and differ in the realm they are given. The other benchmarks each keep a
 * kingdom of their own.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "benches/server/large_kingdom.h"
#include "content/heroes.h"
#include "game/actions.h"
#include "game/march/marches.h"
#include "game/save.h"
#include "server/services/rally_fight.h"

namespace {

constexpr Troop FOOT{TroopType::infantry, 1};

// The first hero who leads none of the player's marches, or an empty id if all of them are out.
HeroId hero_of(const GameState& player) {
    for (const auto& [id, record] : player.heroes)
        if (std::ranges::none_of(player.marches, [id = id](const March& march) { return march.hero == id; }))
            return id;
    return {};
}

// The id of the new march, or an empty one if the order is refused. It relies on a new march being
// the last in the list.
Id send(GameState& player, const MarchTarget& target, MarchKind kind, OrderPoint to = {}) {
    const bool sent = static_cast<bool>(
        action::send_march(player, target, Army{{FOOT, 500}}, OrNone<HeroId>(hero_of(player)), kind, to));
    return sent ? player.marches.back().id : Id();
}

/// 500 armies are on their way, 200 hold allies' cities, and 50 battles are fought in the field.
Realm& at_war() {
    static const std::unique_ptr<Realm> realm = [] {
        auto made = large_kingdom(1600);
        const auto players = made->players();
        std::vector<std::pair<GameState*, Id>> prey;
        // Player i reinforces the city of player i + 1, who is an ally except where an alliance
        // ends, as at 49 and 50. A refused order gives an empty id and is skipped. The arrival is
        // moved to the next second, so distance does not matter.
        for (std::size_t i = 0; i < 200; ++i)
            if (const MapObject* const city = made->city(players[i + 1]->uid))
                if (const Id id = send(*players[i], city->id, MarchKind::reinforce); !id.empty())
                    rules::march_by_id(*players[i], id)->arrive = made->now() + 1, players[i]->touch();
        // These 50 go 7 along x from their own homes. Their ids are kept, because the hunters aim
        // at the march and not at the city.
        for (std::size_t i = 300; i < 350; ++i)
            prey.emplace_back(players[i], send(*players[i], {}, MarchKind::move,
                                               OrderPoint(players[i]->home_pos() + Vec2{7, 0})));
        made->play(made->now() + 60);
        // Sent only after the minute above, so that they are still under way when the measuring
        // starts. Player 400 heads for the home of player 1100, and player 899 for that of 1599.
        for (std::size_t i = 400; i < 900; ++i)
            send(*players[i], {}, MarchKind::move,
                 OrderPoint(players[(i + 700) % 1600]->home_pos() + Vec2{7, 3}));
        for (std::size_t i = 0; i < prey.size(); ++i) {
            GameState& hunter = *players[1000 + i];
            const auto& [player, march] = prey[i];
            const Id id = send(hunter, MarchTarget(player->uid, march), MarchKind::attack);
            if (id.empty()) continue;
            March& own = *rules::march_by_id(hunter, id);
            // The hunter's real way is replaced by its last two steps, from 9 to the 7 where the
            // prey stands, with an arrival in the next second. So the fights start within the two
            // seconds played below, wherever the hunter lives.
            own.path = {player->home_pos() + Vec2{9, 0}, player->home_pos() + Vec2{7, 0}};
            own.arrive = made->now() + 1;
            hunter.touch();
        }
        made->play(made->now() + 2);
        return made;
    }();
    return *realm;
}

/// With the states that players are sent after it.
void play_second(benchmark::State& state, Realm& realm) {
    // Drops what the building of the kingdom left to be sent, so that only changes of the measured
    // seconds are counted.
    realm.unsent.take();
    std::size_t bytes = 0, states = 0;
    for (auto _ : state) {
        realm.play(realm.now() + 1);
        for (const Id uid : realm.unsent.take()) {
            bytes += state_text(*realm.player(uid), Form::wire).size();
            ++states;
        }
    }
    benchmark::DoNotOptimize(bytes);
    const auto seconds = static_cast<double>(state.iterations());
    state.counters["states"] = static_cast<double>(states) / seconds;
}

void war_second(benchmark::State& state) {
    Realm& realm = at_war();
    // Counted before the timing, since the marches move on while it runs.
    int marches = 0, held = 0, battles = 0;
    for (const GameState* const player : realm.players())
        for (const March& march : player->marches) {
            marches += march.phase == MarchPhase::out;
            held += march.phase == MarchPhase::garrison;
            battles += march.phase == MarchPhase::fight;
        }
    play_second(state, realm);
    state.counters["marches"] = marches;
    state.counters["held"] = held;
    state.counters["fighting"] = battles;
    state.SetLabel("<=8ms");
}
void war_second_baseline(benchmark::State& state) {
    static const std::unique_ptr<Realm> realm = large_kingdom(1600);
    play_second(state, *realm);
}

/// A fort falls to 50 squads, and everybody gets his report.
void rally_reports(benchmark::State& state) {
    static const std::unique_ptr<Realm> realm = large_kingdom(60);
    const auto players = realm->players();
    GameState& leader = *players[0];
    Strongholds strongholds(*realm);
    Sites sites(*realm);
    Camps camps(*realm);
    Shrines shrines(*realm, camps);
    std::size_t memory = 0;
    for (auto _ : state) {
        state.PauseTiming();
        MapObject fort{
            .id = realm->new_id("af"), .kind = ObjectKind::afort, .alliance = "foes", .tag = "ВОЛК"};
        fort.put_at(leader.home_pos() + Vec2{9, 0});
        fort.durability = fort.durability_max = 5000;
        const Id target = fort.id;
        realm->home.kingdom.objects.put(std::move(fort));
        std::vector<Squad> squads;
        for (std::size_t i = 0; i < 50; ++i) {
            GameState& player = *players[i];
            // The fight of the round before has left its traces here, so each round starts with
            // empty lists.
            player.marches.clear();
            player.reports.clear();
            const HeroId hero = player.heroes.begin()->first;
            const Army army{{FOOT, 500}, {{TroopType::archer, 1}, 300}, {{TroopType::mage, 1}, 200}};
            // Every squad's march is called m1, so only together with its owner does the id name
            // one march.
            player.marches.push_back({.id = "m1", .phase = MarchPhase::rally, .hero = hero, .troops = army});
            squads.push_back({.hero = hero, .troops = army, .owner = player.uid, .march = "m1"});
        }
        March& army = leader.marches[0];
        army.kind = MarchKind::rally_go;
        army.target = target;
        army.path = {leader.home_pos(), leader.home_pos() + Vec2{6, 0}};
        army.squads = squads;
        // The sum of the squads: 50 times 500, 300 and 200. It has to follow their number and
        // their armies if these change.
        army.troops = {{FOOT, 25000}, {{TroopType::archer, 1}, 15000}, {{TroopType::mage, 1}, 10000}};
        // Bytes of the heap in use, read here and after the fight while the timer stands. The
        // counter shows the difference of the last round.
        const std::size_t before = mallinfo2().uordblks;
        state.ResumeTiming();
        fight_rally({*realm, strongholds, sites, shrines}, leader, "m1", realm->now());
        state.PauseTiming();
        memory = mallinfo2().uordblks - before;
        state.ResumeTiming();
    }
    state.counters["KB"] = static_cast<double>(memory) / 1000;
    state.SetLabel("<=3ms <=1000KB");
}

/// The wall of a city falls among 1500 others.
void wall_falls(benchmark::State& state) {
    static const std::unique_ptr<Realm> realm = large_kingdom(1500);
    std::size_t next = 0;
    for (auto _ : state) {
        // Takes players 0, 7, 14 and so on. The 200 rounds end at 1393, so no city falls twice.
        GameState& player = *realm->players()[next++ * 7 % 1500];
        const Vec2 home = player.home_pos();
        player.wall_s.hit_from = {math::to_int(home.x), math::to_int(home.y)};
        realm->meetings->relocate_city(player, realm->now());
    }
    state.SetLabel("<=5ms");
}

/// The server was away for a day.
void day_of_outage(benchmark::State& state) {
    static const std::unique_ptr<Realm> realm = large_kingdom(1600);
    for (auto _ : state) realm->play(realm->now() + DAY_S);
    state.SetLabel("<=10s");
}

}  // namespace

// The count is fixed because each round moves the realm on by a second: with many more, the
// marches would arrive and the war would thin out.
BENCHMARK(war_second)->Unit(benchmark::kMillisecond)->Iterations(30);
BENCHMARK(war_second_baseline)->Unit(benchmark::kMillisecond)->Iterations(30);
BENCHMARK(rally_reports)->Unit(benchmark::kMillisecond);
BENCHMARK(wall_falls)->Unit(benchmark::kMillisecond)->Iterations(200);
BENCHMARK(day_of_outage)->Unit(benchmark::kSecond)->Iterations(1);
