/*
 * Pins down the arithmetic of a fight and the ways it can end. The static formulas are checked by
 * themselves first; after that, battles are started with simple groups, often with counts or buffs
 * changed by hand, and stepped for a second or more. BattleSim::fight plays a battle to its end in
 * one call, while start, step, reinforce and retreat work on a state that can be inspected in
 * between.
 */
#include <gtest/gtest.h>

#include "tests/battle/armies.h"

namespace {

using namespace armies;
using enum SideKey;

TEST(Fight, small_bodies_strike_above_their_number) {
    // From 100 to 600 the factor is the square root of 250 / n: 1.5811 for 100 and 1 for 250.
    // Beyond 600 it falls more slowly, by the tenth root: 0.6455 × (600 / 1000)^0.1 = 0.6134. Less
    // than one soldier gets no bonus.
    const std::pair<double, double> factors[]{{0.5, 1},      {100, 1.5811},  {250, 1},
                                              {600, 0.6455}, {1000, 0.6134}, {10000, 0.4872}};
    for (const auto& [n, factor] : factors) EXPECT_NEAR(BattleSim::mass_k(n), factor, 5e-5) << n;
    // 100 × 10 × 0.05 = 50, times 1.2, times 1.1 for the bonus, times 200 / (200 + 50) for the
    // defence, makes 52.8.
    EXPECT_NEAR(BattleSim::round_damage(100, 10, 1.2, 0.1, 50), 52.8, 1e-9);
    // The last argument pierces half of the 200 defence, which leaves a factor of 200 / 300.
    EXPECT_NEAR(BattleSim::round_damage(100, 10, 1, 0, 200, 0.5), 100 * 0.5 * 2 / 3, 1e-9);
}

TEST(Fight, plain_blows_kill_at_most_a_fifth_in_a_second) {
    BattleGroup frail = idlers(1000);
    // The whole group now has 100 health, less than a plain blow of about 307 points, so without
    // the cap nobody would be left.
    frail.hp = 0.1;
    BattleState st = start({.groups = {soldiers(1000)}}, {.groups = {frail}});
    BattleSim::step(st);
    EXPECT_NEAR(st.side(b).groups[0].count, 800, 1e-9);

    // Skills are not held back.
    st = start({.groups = {soldiers(1000)}, .heroes = {hero({.k = 1}, 1000)}}, {.groups = {frail}});
    BattleSim::step(st);
    EXPECT_EQ(st.side(b).groups[0].count, 0);
}

struct Ending {
    const char* what;
    double a, b;  ///< soldiers left of 100 on each side, who no longer strike
    std::optional<SideKey> winner;
    BattleEnd why;
};

TEST(Fight, ends_with_a_rout_or_with_the_time) {
    // A side has fallen when less than one soldier is left. If both have, the larger remainder
    // wins, and a wins a tie. When time runs out the attacker needs a clear lead: 53 to 50 is
    // enough, 50 to 49 is not.
    const Ending endings[]{{"both stand", 60, 60, std::nullopt, BattleEnd::none},
                           {"b fell", 3, 0.9, a, BattleEnd::rout},
                           {"a fell", 0.9, 3, b, BattleEnd::rout},
                           {"both fell alike", 0.5, 0.5, a, BattleEnd::rout},
                           {"both fell, b less", 0.5, 0.6, b, BattleEnd::rout},
                           {"a leads by too little", 50, 49, b, BattleEnd::time},
                           {"a leads", 53, 50, a, BattleEnd::time}};
    for (const Ending& ending : endings) {
        // With max_t at 1 the time is up within the single step; with 9 it cannot decide the other
        // cases.
        BattleOptions opts{.rules = {}, .max_t = ending.why == BattleEnd::time ? 1 : 9};
        BattleState st = start({.groups = {idlers(100)}}, {.groups = {idlers(100)}}, opts);
        st.side(a).groups[0].count = ending.a;
        st.side(b).groups[0].count = ending.b;
        BattleSim::step(st);
        EXPECT_EQ(st.winner, ending.winner) << ending.what;
        EXPECT_EQ(st.why, ending.why) << ending.what;
        EXPECT_EQ(st.over, ending.winner.has_value()) << ending.what;
    }
}

TEST(Fight, ends_when_nobody_is_left_to_strike) {
    const BattleForce two_groups{.groups = {soldiers(10), soldiers(10)}};
    // No group of a has a whole soldier, though together they make 1.8. At 0.8 the same holds for
    // b, so nobody can strike and the larger sum wins, 1.8 to 1.6. At 3 b can still strike and the
    // battle goes on.
    for (const double last : {0.8, 3.0}) {
        BattleState st = start(two_groups, two_groups);
        for (BattleGroup& group : st.side(a).groups) group.count = 0.9;
        for (BattleGroup& group : st.side(b).groups) group.count = last;
        BattleSim::step(st);
        EXPECT_EQ(st.over, last < 1);
        EXPECT_EQ(st.winner, last < 1 ? std::optional(a) : std::nullopt);
    }
}

TEST(Fight, a_city_without_defenders_falls_in_the_first_second) {
    const BattleResult result = BattleSim::fight({.groups = {soldiers(10)}}, {}, {.rules = {}});
    EXPECT_TRUE(result.att_win);
    EXPECT_EQ(result.seconds, 1);
    EXPECT_EQ(result.att[0].count, 10);
    EXPECT_EQ(result.timeline.size(), 2u);
}

TEST(Fight, the_right_type_strikes_harder) {
    FightRules rules;
    rules.counter[place_of(TroopType::cavalry)][place_of(TroopType::archer)] = 1.5;
    const BattleForce cavalry{.groups = {soldiers(1000, 0, TroopType::cavalry)}};
    const BattleForce archers{.groups = {soldiers(1000, 0, TroopType::archer)}};
    for (const bool attacks : {true, false}) {
        const BattleResult result = attacks ? BattleSim::fight(cavalry, archers, {.rules = rules})
                                            : BattleSim::fight(archers, cavalry, {.rules = rules});
        EXPECT_EQ(result.att_win, attacks);
        // The statistics list the attackers first, so the cavalry moves to place 1 when it
        // defends.
        const SideStats& riders = (*result.stats)[attacks ? 0 : 1];
        ASSERT_EQ(riders.counters.size(), 1u);
        EXPECT_EQ(riders.counters[0].pair.text(), "cavalry>archer");
        // The bonus is the part of the damage owed to the counter: of 1.5 shares dealt, 0.5 is
        // extra, which is a third.
        EXPECT_NEAR(riders.counters[0].bonus, riders.dealt / 3, 1);
    }
}

TEST(Fight, only_a_clearly_weaker_side_gets_more_rage) {
    // 94 against 100 still earns the 20, 95 no longer does, and the rule is the same for both
    // sides.
    for (const auto& [n, comp] : {std::pair{94.0, 20.0}, {95.0, 0.0}}) {
        EXPECT_EQ(start({.groups = {soldiers(n)}}, {.groups = {soldiers(100)}}).side(a).comp, comp);
        EXPECT_EQ(start({.groups = {soldiers(100)}}, {.groups = {soldiers(n)}}).side(b).comp, comp);
    }
}

TEST(Fight, shields_hold_damage_off_and_throw_it_back) {
    const BattleForce striking{.groups = {soldiers(1000)}}, standing{.groups = {idlers(1000)}};
    // The copy carries the same luck, so the buffs are the only difference between the two
    // battles.
    BattleState plain = start(striking, standing), shielded = plain;
    shielded.side(b).buffs = {{BuffKind::reduce, 0.3, 5}, {BuffKind::reflect, 0.5, 5}};
    BattleSim::step(plain);
    BattleSim::step(shielded);
    const double dealt = plain.side(b).taken;
    EXPECT_NEAR(shielded.side(b).taken, dealt * 0.7, 1e-6);
    EXPECT_NEAR(shielded.side(b).absorbed, dealt * 0.3, 1e-6);
    // Half of the absorbed 0.3 is thrown back, 0.15 of the blow, and 100 health make one soldier.
    // Idlers add no loss of their own.
    EXPECT_NEAR(shielded.side(a).groups[0].count, 1000 - dealt * 0.15 / 100, 1e-6);
}

TEST(Fight, reinforcements_enter_and_retreats_end_it) {
    BattleState st = start({.groups = {soldiers(100)}}, {.groups = {soldiers(100)}});
    run(st, 3);
    BattleSim::reinforce(st, a, {.groups = {soldiers(50.7, 100)}, .heroes = {hero({.k = 1})}}, "Сосед");
    // The fraction is kept in the strength, while the message counts whole soldiers.
    EXPECT_EQ(st.side(a).initial, 150.7);
    EXPECT_EQ(st.log.back().text, "Сосед: подмога, +50 бойцов");
    run(st, 2);
    BattleSim::retreat(st, b);
    EXPECT_EQ(st.winner, a);
    EXPECT_EQ(st.why, BattleEnd::retreat_b);
    EXPECT_EQ(st.log.back().text, "Отряд отступил");

    // Once a battle is over, a retreat or another step must leave the state exactly as it was.
    const BattleState ended = st;
    BattleSim::retreat(st, a);
    BattleSim::step(st);
    EXPECT_TRUE(st == ended);
    EXPECT_EQ(BattleSim::result(st).stats->front().joined[0].second, 3);
}

}  // namespace
