/*
 * Times two things on a game whose clock is frozen: a single tick that catches up on a week of
 * absence, and a battle report turned into JSON text. Both begin with settle, which makes a grown
 * town with three marches ordered. The first then moves the clock ahead before ticking, while the
 * second fights a battle that must last its full minute. The labels print the limits as text, and
 * no code here compares a result with them.
 */
#include <benchmark/benchmark.h>

#include "battle/battle_sim.h"
#include "content/heroes.h"
#include "game/city/actions.h"
#include "game/march/actions.h"
#include "game/march/forecast.h"
#include "game/march/reports.h"
#include "game/march/targets.h"
#include "game/new_game.h"
#include "game/tick.h"
#include "kingdom/kingdom.h"

// What happens to a player while he is away, and how long it is told.

namespace {

constexpr std::int64_t NOW = 1'800'000'000, WEEK = 7 * DAY_S;

// Scans all objects and keeps the first of those equally near, since a later one must be strictly
// nearer. The kingdom must hold at least one object of the kind, because the result is
// dereferenced at the end.
const MapObject& nearest(const GameState& player, ObjectKind kind) {
    const MapObject* found = nullptr;
    for (const MapObject& object : player.kingdom->objects)
        if (object.kind == kind &&
            (!found || object.at().distance(player.home_pos()) < found->at().distance(player.home_pos())))
            found = &object;
    return *found;
}

/// A town that draws raids, with armies out and work under way.
void settle(GameState& player) {
    new_game(player, Race::humans, 4711);
    for (auto& [key, level] : player.buildings) level = 6;
    for (const Resource res : RES_KEYS) player.resources[res] = 1e6;
    for (const Hero* const hero : data().race_heroes(player.race)) player.heroes[hero->id].level = 20;
    player.troops = {{{TroopType::infantry, 1}, 3000}, {{TroopType::archer, 1}, 1000}};
    player.touch();
    rules::tick(player);
    action::start_upgrade(player, "farm");
    action::start_train(player, TroopType::infantry, 1, 100);
    // The three marches together ask for 1200 of the 3000 infantry set above.
    const Army gatherers{{{TroopType::infantry, 1}, 400}};
    int next = 0;
    for (const ObjectKind kind : {ObjectKind::node, ObjectKind::ruins, ObjectKind::camp}) {
        // Each march gets a hero of its own: the first of the race goes to the node, the second to
        // the ruins, the third to the camp.
        const HeroId hero = data().race_heroes(player.race)[static_cast<std::size_t>(next++)]->id;
        action::send_march(player, nearest(player, kind).id, gatherers, OrNone<HeroId>(hero),
                           kind == ObjectKind::node    ? MarchKind::gather
                           : kind == ObjectKind::ruins ? MarchKind::ruins
                                                       : MarchKind::attack);
    }
}

void week_away(benchmark::State& state) {
    std::size_t reports = 0;
    for (auto _ : state) {
        // Making and settling the player is kept out of the time, so that the one tick over the
        // week is all that counts.
        state.PauseTiming();
        GameClock clock;
        clock.freeze(NOW);
        {
            GameState player(clock);
            settle(player);
            clock.freeze(NOW + WEEK);
            state.ResumeTiming();
            rules::tick(player);
            // Paused before the inner block ends, so that destroying the player is not measured
            // either.
            state.PauseTiming();
            reports = player.reports.size();
            // The tick must bring the player up to the present in one call, otherwise only a part
            // of the week was measured.
            if (player.last_seen < NOW + WEEK) state.SkipWithError("one tick was not enough");
        }
        state.ResumeTiming();
    }
    // Guards against a fast result from a week in which the town stood still.
    if (reports < 5) state.SkipWithError("nothing happened");
    state.SetLabel("<=20ms");
}
BENCHMARK(week_away)->Unit(benchmark::kMillisecond);

/// A fight of a minute, 6 groups and 2 heroes a side.
void report_text(benchmark::State& state) {
    GameClock clock;
    clock.freeze(NOW);
    GameState player(clock);
    settle(player);
    const auto heroes = data().race_heroes(player.race);
    std::vector<Squad> squads(2);
    // Troop types are dealt out in turn: even positions go to the first squad, odd ones to the
    // second, 800 of each.
    for (std::size_t i = 0; i < TROOP_TYPES.size(); ++i) squads[i % 2].troops[{TROOP_TYPES[i], 1}] = 800;
    for (std::size_t i = 0; i < squads.size(); ++i) squads[i].hero = heroes[i]->id;
    const MapObject& camp = nearest(player, ObjectKind::camp);
    FightSetup setup = rules::fight_setup(player, squads, camp, "m1", 7);
    // A hundredfold health keeps both sides standing until max_t ends the fight, which the check
    // of battle.t in the loop confirms.
    for (BattleGroup& group : setup.att.groups) group.hp *= 100;
    setup.options.max_t = 60;
    std::string text;
    for (auto _ : state) {
        // The attackers are passed for both sides, so the fight is even. The camp serves for the
        // setup and the enemy's details in the report. The simulation is part of the measured
        // time.
        BattleState battle = BattleSim::start(setup.att, setup.att, setup.options);
        while (!battle.over) BattleSim::step(battle);
        if (battle.t != 60) state.SkipWithError("the battle ended early");
        Report report{.id = "r1", .kind = ReportKind::player, .title = "Победа: Город"};
        report.battle = rules::battle_report(report, BattleSim::result(battle),
                                             {.race = player.race, .enemy = rules::enemy_info(player, camp)});
        text = json::text(report);
    }
    state.counters["KB"] = static_cast<double>(text.size()) / 1000;
    state.SetLabel("<=30KB");
}
BENCHMARK(report_text)->Unit(benchmark::kMicrosecond);

}  // namespace
