/*
 * Runs short battles built with the helpers of armies.h and looks at when skills are cast, what
 * they do and how the log words it. Heroes who are to cast in the first second are given 1000 rage
 * at the start, so a single step is enough to see the effect. Idlers stand in wherever blows would
 * disturb the numbers. Some tests change the state between start and step to set up losses or
 * earlier healing.
 */
#include <gtest/gtest.h>

#include "tests/battle/armies.h"

namespace {

using namespace armies;
using enum SideKey;

// Steps until the log has its first entry and returns that second. If the battle ends first, the
// second of its end is returned instead.
int first_cast(double own, double foes) {
    BattleState st =
        start({.groups = {soldiers(own)}, .heroes = {hero({.k = 1})}}, {.groups = {soldiers(foes)}});
    while (st.log.empty() && !st.over) BattleSim::step(st);
    return st.t;
}

TEST(Skills, heroes_gather_rage_for_ten_seconds) {
    EXPECT_EQ(first_cast(1000, 1000), 11);
    EXPECT_EQ(first_cast(900, 1000), 10);  // the weaker side gathers it faster
}

TEST(Skills, bonuses_lift_nobody_above_the_cap) {
    FightRules rules;
    rules.caps.rage_start = 1000;
    const auto rage = [&](double brought, bool even) {
        const BattleForce force{.groups = {idlers(1)}, .heroes = {hero({.rage_start = 300}, brought)}};
        return start(force, force, {.rules = rules, .even_skills = even}).side(a).heroes[0].rage;
    };
    // The bonus is 300 and the cap 1000. 500 + 300 gives 800, and 900 + 300 is cut from 1200 to
    // 1000. A hero who brings 1100 is already above the cap: he gains nothing but loses nothing
    // either. With even skills the cap does not hold, and 1100 + 300 gives 1400.
    EXPECT_EQ(rage(500, false), 800);
    EXPECT_EQ(rage(900, false), 1000);
    EXPECT_EQ(rage(1100, false), 1100);
    EXPECT_EQ(rage(1100, true), 1400);
}

TEST(Skills, only_in_the_arena_do_both_sides_cast_at_once) {
    const BattleForce force{.groups = {soldiers(1000)},
                            .heroes = {hero({.kind = SkillKind::stun, .dur = 2}, 1000)}};
    for (const bool even : {false, true}) {
        BattleState st = start(force, force, {.rules = {}, .even_skills = even});
        BattleSim::step(st);
        // Both heroes have the rage to cast in the first second. Without even skills one stun goes
        // first and the other side's cast is missing from the log.
        EXPECT_EQ(st.log.size(), even ? 2u : 1u);
        run(st, 2);
        EXPECT_EQ(st.side(b).now.raw, 0);
        BattleSim::step(st);
        EXPECT_GT(st.side(b).now.raw, 0);
    }
}

/// The seconds in which a skill cast in the first one strikes.
std::vector<int> strikes(SkillEffect effect) {
    BattleState st = start({.groups = {soldiers(1000)}, .heroes = {hero(std::move(effect), 1000)}},
                           {.groups = {idlers(1000)}});
    std::vector<int> seconds;
    // The damage of skills is a running total, so a second counts as a strike only when the total
    // has grown since the step before.
    for (double before = 0; st.t < 8; before = st.side(a).skill_dmg) {
        BattleSim::step(st);
        if (st.side(a).skill_dmg > before) seconds.push_back(st.t);
    }
    return seconds;
}

TEST(Skills, volleys_strike_at_once_and_fires_a_second_later) {
    EXPECT_EQ(strikes({.kind = SkillKind::volley, .k = 1, .hits = 3}), (std::vector{1, 2, 3}));
    EXPECT_EQ(strikes({.kind = SkillKind::dot, .k = 1, .dur = 3}), (std::vector{2, 3, 4}));
}

TEST(Skills, healing_returns_the_fallen_up_to_the_cap) {
    const auto left = [](double cap, double healed) {
        FightRules rules;
        rules.caps.revive = cap;
        BattleState st = start(
            {.groups = {idlers(1000)}, .heroes = {hero({.kind = SkillKind::heal, .revive = 0.5}, 1000)}},
            {.groups = {idlers(1000)}}, {.rules = rules});
        // 300 of the 1000 have fallen. Half of the starting 1000 would be 500, but no more than
        // those 300 can return. In the second case the cap allows 0.1 of 1000, which is 100, and
        // 80 are used up, so 20 return and 720 stand.
        st.side(a).groups[0].count = 700;
        st.side(a).healed = healed;
        BattleSim::step(st);
        return st.side(a).groups[0].count;
    };
    EXPECT_NEAR(left(1, 0), 1000, 1e-9);
    EXPECT_NEAR(left(0.1, 80), 720, 1e-9);
}

// A skill and the words the log puts after the names of the hero and the skill.
struct Line {
    SkillEffect effect;
    const char* text;
};

TEST(Skills, the_log_tells_what_a_cast_does) {
    using enum SkillKind;
    // The numbers test rounding too: 0.29 * 100 is slightly below 29 in floating point yet must
    // show as 29, while 0.1007 of 1000 is 100.7 and shows as 100 fighters.
    const Line lines[]{
        {{.kind = burst, .k = 1}, "урон 0"},
        {{.kind = volley, .k = 1, .hits = 3}, "залпы 3 с, первый урон 0"},
        {{.kind = dot, .k = 1, .dur = 4}, "горение 4 с"},
        {{.kind = stun, .dur = 2}, "враг скован на 2 с, урон 0"},
        {{.kind = armor_break, .dur = 5, .vuln = 0.29}, "урон 0, враг получает +29% урона 5 с"},
        {{.kind = warcry, .dur = 5, .atk = 0.2}, "атака отряда +20% на 5 с"},
        {{.kind = shield, .dur = 5, .reduce = 0.25}, "входящий урон −25% на 5 с"},
        {{.kind = fortify, .dur = 5, .enemy_atk = 0.1}, "атака врага −10% на 5 с, ответный удар 0"},
        {{.kind = heal, .revive = 0.1007}, "в строй вернулись 100 бойцов"},
        {{.kind = dive, .vs = {TroopType::mage}}, "урон 0 (стрелков и магов нет — по всем)"},
        {{.kind = dive, .vs = {TroopType::infantry}}, "урон 0"},
        {{.kind = berserk, .grow = 1}, "урон 0 (потери отряда 20%)"},
        {{.kind = rage_steal, .steal = 150}, "урон 0 (украдено 150 ярости)"}};
    for (const Line& line : lines) {
        // The foe's hero has 400 rage: enough to lose 150, too little to cast and add a second
        // entry to the log.
        BattleState st = start({.groups = {idlers(1000)}, .heroes = {hero(line.effect, 1000)}},
                               {.groups = {idlers(1000)}, .heroes = {hero({}, 400)}});
        // 200 of 1000 are lost, which gives the berserk line its 20% and leaves the healer enough
        // fallen to bring back.
        st.side(a).groups[0].count = 800;
        BattleSim::step(st);
        ASSERT_EQ(st.log.size(), 1u);
        EXPECT_EQ(st.log[0].text, "Герой: «Умение» — " + std::string(line.text));
        EXPECT_EQ(st.log[0].skill, "active"_id);
    }
}

TEST(Skills, stolen_rage_helps_the_thief) {
    BattleState st = start(
        {.groups = {idlers(100)}, .heroes = {hero({.kind = SkillKind::rage_steal, .steal = 150}, 1000)}},
        {.groups = {idlers(100)}, .heroes = {hero({}, 400), hero({}, 100)}});
    BattleSim::step(st);
    const double gained = 16;  // a second in which nobody strikes
    // The first foe loses 150 of 400. The second has only 100 and drops to 0, not below. The
    // caster's own 1000 is spent, and the 125 he is left with is half of the 250 taken.
    EXPECT_EQ(st.side(a).heroes[0].rage, 125 + gained);
    EXPECT_EQ(st.side(b).heroes[0].rage, 250 + gained);
    EXPECT_EQ(st.side(b).heroes[1].rage, 0 + gained);
}

}  // namespace
