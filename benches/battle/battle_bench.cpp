/*
 * Times whole simulated battles of up to 60 seconds between two copies of one force. The force is
 * built once for a given number of groups, then each iteration starts a battle from it with a new
 * seed and steps it until it is over. The benchmarks differ in the number of groups, in the units
 * placed on the field and in the quick option.
 */
#include <benchmark/benchmark.h>

#include "battle/battle_sim.h"

namespace {

constexpr int SECONDS = 60;

BattleHero hero(SkillEffect skill, int squad) {
    BattleHero hero{
        .id = "hero", .name = "Герой", .level = 20, .squad = squad, .skill = {"Умение", std::move(skill)}};
    hero.power = 1.5;
    // Every hero carries both a card with a fixed interval and one with a chance, so battles go
    // through both kinds.
    hero.cards = {{.id = "every",
                   .name = "Удар",
                   .family = "every",
                   .type = CardType::every,
                   .kind = CardKind::burst,
                   .value = 0.5,
                   .every = 5},
                  {.id = "chance",
                   .name = "Щит",
                   .family = "chance",
                   .type = CardType::chance,
                   .kind = CardKind::shield,
                   .value = 0.1,
                   .chance = 0.1}};
    return hero;
}

/// Bodies so strong that they stand for the whole time, each with a hero for every three.
BattleForce force(int groups) {
    BattleForce force;
    for (int i = 0; i < groups; ++i) {
        // The troop types are taken in turn and start again when there are more groups than types.
        BattleGroup group{.key = Troop{TROOP_TYPES[static_cast<std::size_t>(i) % TROOP_TYPES.size()], 1}};
        group.count = 800;
        group.atk = 12;
        group.def = 90;
        group.hp = 200;
        // Integer division puts three groups in a squad: 0 to 2 go to squad 0, and 3 to 5 to squad
        // 1.
        group.squad = i / 3;
        force.groups.push_back(group);
    }
    // A last squad that is not full gets its hero too: 7 groups make squads 0, 1 and 2. Even
    // squads get a volley and odd ones an armor break, so from 4 groups on both skills take part.
    for (int squad = 0; squad * 3 < groups; ++squad) {
        const bool even = squad % 2 == 0;
        force.heroes.push_back(
            even ? hero({.kind = SkillKind::volley,
                         .k = 0.3,
                         .hits = 6,
                         .target = Aim{.shape = AreaShape::circle_target}},
                        squad)
                 : hero({.kind = SkillKind::armor_break, .k = 1, .dur = 5, .vuln = 0.1}, squad));
        force.arts.push_back(
            {.name = "Рог", .squad = squad, .effect = {.kind = ArtifactKind::burst, .every = 15, .k = 1}});
    }
    return force;
}

void fight(benchmark::State& state, int groups, int units, bool quick) {
    const BattleForce one = force(groups);
    BattleOptions options{.rules = {}, .max_t = SECONDS, .quick = quick};
    options.rules.crit_chance = 0.05;
    options.rules.crit_mult = 1.5;
    // Units come in pairs, one for each side with the same squad. Units 2 and 3 both lead squad 1
    // and stand at (1.4, 0) and (2.1, 2.7).
    for (int i = 0; i < units; ++i)
        options.units.push_back({.id = "unit",
                                 .side = i % 2 == 0 ? SideKey::a : SideKey::b,
                                 .pos = Vec2{i * 0.7, i % 2 * 2.7},
                                 .squads = {i / 2}});
    int seconds = 0;
    for (auto _ : state) {
        // Another seed for each battle spreads the time over many courses of luck instead of
        // repeating one.
        options.seed += 1;
        BattleState st = BattleSim::start(one, one, options);
        while (!st.over) BattleSim::step(st);
        seconds = st.t;
        benchmark::DoNotOptimize(st);
    }
    // A battle that ends early does less work, and its time could not be compared with the others.
    // Only the last battle is checked.
    if (seconds != SECONDS) state.SkipWithError("the battle ended early");
}

// What a forecast pays, and what a battle on the map does, which keeps its log and frames.
void fight_without_frames(benchmark::State& state) {
    fight(state, 6, 0, true);
    state.SetLabel("<=100us");
}
void fight_with_frames(benchmark::State& state) {
    fight(state, 6, 0, false);
    state.SetLabel("<=200us");
}
BENCHMARK(fight_without_frames)->Unit(benchmark::kMicrosecond);
BENCHMARK(fight_with_frames)->Unit(benchmark::kMicrosecond);

// How the time grows, with a hero for every three groups.
void fight_of_groups(benchmark::State& state) { fight(state, static_cast<int>(state.range(0)), 0, true); }
BENCHMARK(fight_of_groups)->Arg(3)->Arg(6)->Arg(12)->Arg(24)->Unit(benchmark::kMicrosecond);

// 24 groups make 8 squads on each side, so with 16 units each squad has exactly one; with fewer,
// the later squads have none.
void fight_of_units(benchmark::State& state) { fight(state, 24, static_cast<int>(state.range(0)), true); }
BENCHMARK(fight_of_units)->Arg(2)->Arg(4)->Arg(8)->Arg(16)->Unit(benchmark::kMicrosecond);

}  // namespace
