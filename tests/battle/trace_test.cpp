/*
 * Checks what a player is shown of a battle: numbers and counted words, the frames of each second,
 * the sentence about the key moment, unit names and the replay. Most tests run or build a state
 * and then ask BattleSim for its account of it. The key moment is tested on a made-up course of
 * frames, since real fights could not be steered to exact troop counts. The replay test compares
 * the views of both sides of one result.
 */
#include <gtest/gtest.h>

#include "battle/replay.h"
#include "tests/battle/armies.h"

namespace {

using namespace armies;
using enum SideKey;

TEST(Trace, writes_numbers_as_battles_do) {
    // Values are rounded before they are grouped, so 999.5 becomes 1 000. A group keeps its zeros,
    // as in 100 005, and millions get one decimal.
    for (const auto& [v, text] : {std::pair{0.4, "0"},
                                  {999.4, "999"},
                                  {999.5, "1 000"},
                                  {123456.0, "123 456"},
                                  {100005.0, "100 005"},
                                  {1234567.0, "1.2 млн"},
                                  {2.5e6, "2.5 млн"}})
        EXPECT_EQ(BattleSim::fmt(v), text);
    // Russian picks the form by the last digits: 1 and 101 take one, 3 and 22 another. 11 and 112
    // take the third, because endings from 11 to 14 override the last digit.
    for (const auto& [n, text] : {std::pair{0, "0 отрядов"},
                                  {1, "1 отряд"},
                                  {3, "3 отряда"},
                                  {11, "11 отрядов"},
                                  {22, "22 отряда"},
                                  {101, "101 отряд"},
                                  {112, "112 отрядов"}})
        EXPECT_EQ(BattleSim::units_word(n), text);
}

TEST(Trace, frames_show_crits_fire_and_shields) {
    FightRules rules{.crit_chance = 0.5, .crit_mult = 2};
    // With the cap at 1 the chance of 0.5 stands uncut.
    rules.caps.crit = 1;
    BattleState st = start(
        {.groups = {soldiers(1000)}, .heroes = {hero({.kind = SkillKind::dot, .k = 1, .dur = 3}, 1000)}},
        {.groups = {idlers(1000)}}, {.rules = rules});
    // The shield is set by hand and lasts through the 9 seconds of the run.
    st.side(b).buffs = {{BuffKind::reduce, 0.2, 9}};
    run(st, 9);
    int seconds_with_crits = 0;
    for (const BattleFrame& frame : st.frames) {
        const double blow = st.frames[0].troops_b;
        // The skill is cast in second 1 and burns for 3 seconds from the next one, so fire shows
        // in seconds 2, 3 and 4 and in no other frame.
        EXPECT_EQ(frame.extras_a.burnt > 0, frame.second >= 2 && frame.second <= 4) << frame.second;
        // The frame of second 0 is the start, before a blow has fallen, so nothing can be absorbed
        // in it.
        EXPECT_EQ(frame.extras_b.absorbed > 0, frame.second > 0) << frame.second;
        if (frame.extras_a.crit > 0) ++seconds_with_crits;
        EXPECT_EQ(frame.extras_a.crit_group.has_value(), frame.extras_a.crit > 0);
        EXPECT_LE(frame.troops_b, blow);
    }
    EXPECT_GT(seconds_with_crits, 0);
    // Side a has a single group, so its count of crits equals the number of seconds that had one.
    EXPECT_EQ(st.side(a).crits, seconds_with_crits);

    BattleFrame mirrored;
    // A mirrored copy swaps the sides: what side a did in the frame stands under side b.
    EXPECT_TRUE(BattleSim::copy_x(mirrored, st.frames[2], true).extras_b == st.frames[2].extras_a);
}

/// The key moment of a battle whose sides had these troops of 100 after each second.
std::string moment(std::vector<std::array<double, 2>> course, std::vector<BattleEvent> log,
                   BattleEnd why = BattleEnd::rout) {
    BattleState st = start({.groups = {idlers(100)}}, {.groups = {idlers(100)}});
    // Each pair becomes one more second, so the first pair is second 1.
    for (const auto& [one, two] : course)
        st.frames.push_back({.second = ++st.t, .troops_a = one, .troops_b = two});
    // The group is brought in line with the last frame, so that the state and its frames tell the
    // same end.
    st.side(a).groups[0].count = st.frames.back().troops_a;
    st.winner = why == BattleEnd::retreat_a ? b : a;
    st.why = why;
    st.log = std::move(log);
    return BattleSim::key_moment(st);
}

TEST(Trace, the_key_moment_is_the_last_turn_and_the_strongest_blow) {
    const std::vector<std::array<double, 2>> steady{{95, 90}, {90, 40}, {80, 0}};
    // Side a is behind for two seconds and leads by a single point, 69 to 68, in the third. The
    // expected turn is second 4, at 60 to 20, so so small a lead does not count as one.
    const std::vector<std::array<double, 2>> turned{{80, 99}, {70, 95}, {69, 68}, {60, 20}};
    const BattleEvent skill{
        .second = 2, .kind = BattleEventKind::skill, .who = "Герой", .name = "Удар", .value = 500};
    const BattleEvent join{
        .second = 1, .kind = BattleEventKind::join, .who = "Сосед", .name = "Подмога", .value = 300};
    BattleEvent late = skill;
    late.second = 20;

    EXPECT_EQ(moment(steady, {}), "Бой решила численность: враг разбит на 3 с.");
    EXPECT_EQ(moment(turned, {}), "Перелом на 4 с: перевес перешёл к вам.");
    EXPECT_EQ(moment(turned, {late}),
              "Перелом на 4 с: перевес перешёл к вам. "
              "Самое сильное — на 20 с сработало умение «Удар» героя Герой (урон 500).");
    // The help is chosen with 300 against the skill's 500, so the larger value alone does not
    // decide between fighters and damage. Without a turn, the sentence about numbers also gives
    // way to the event.
    EXPECT_EQ(moment(steady, {skill, join}), "Самое сильное — на 1 с подошла подмога (Сосед, +300 бойцов).");
    EXPECT_EQ(moment({{60, 90}}, {}, BattleEnd::retreat_a), "На 1 с отряд отступил, сохранив 60% бойцов.");
}

TEST(Trace, units_without_a_name_are_called_after_their_hero) {
    BattleHero second = hero({}, 0, 0);
    // The second hero is listed first, so the unit would be called after him if the order in the
    // list decided.
    second.second = true;
    second.name = "Помощник";
    const BattleState st =
        start({.groups = {idlers(1)}, .heroes = {second, hero({}, 0, 0)}}, {.groups = {idlers(1)}},
              {.rules = {},
               .units = {{.id = "march", .pos = {1.234, 0}}, {.id = "camp", .side = b, .name = "Лагерь"}}});
    const std::vector<BriefUnit> units = BattleSim::units_brief(st);
    ASSERT_EQ(units.size(), 2u);
    EXPECT_EQ(units[0].name, "Герой");
    // Positions are rounded to two decimals, 1.234 to 1.23.
    EXPECT_EQ(units[0].pos.x, 1.23);
    EXPECT_EQ(units[1].name, "Лагерь");
}

TEST(Replay, shows_each_side_its_own_view) {
    BattleState st = start({.groups = {soldiers(100, 2)}, .heroes = {hero({.k = 1}, 1000)}},
                           {.groups = {soldiers(40), idlers(30)}});
    run(st, 3);
    // The state is moved into the result and must not be read after this.
    const BattleResult result = BattleSim::result(std::move(st));
    const Replay attacker = replay_of(result, a), defender = replay_of(result, b);

    EXPECT_EQ(attacker.groups_a[0].squad, 2);
    EXPECT_EQ(attacker.groups_b, defender.groups_a);
    // Three seconds and the start make four frames. The check ends the test if they are missing,
    // since frame 2 is read next.
    ASSERT_EQ(attacker.frames.size(), 4u);
    const BattleFrame &one = attacker.frames[2], &other = defender.frames[2];
    // The total must match the groups exactly, or the replay would show numbers that do not add
    // up.
    EXPECT_EQ(one.troops_b, one.groups_b[0] + one.groups_b[1]);
    EXPECT_EQ(one.troops_a, other.troops_b);
    EXPECT_EQ(one.groups_b, other.groups_a);
    // The attacker casts. Each viewer sees himself as side a, so the same event belongs to a in
    // one replay and to b in the other.
    EXPECT_EQ(attacker.events.at(0).side, a);
    EXPECT_EQ(defender.events.at(0).side, b);
}

}  // namespace
