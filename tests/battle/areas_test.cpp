/*
 * Lays out units on a battlefield, plays one second with BattleSim::step and reads from the log
 * and the sides whom an area skill reached and how strongly. Enemies are mostly idlers, so nothing
 * but the attackers' own strike shapes the numbers. The last two tests use the same setup to check
 * that units do not disturb each other's luck and that groups can move on to a battle without
 * units.
 */
#include <gtest/gtest.h>

#include "tests/battle/armies.h"

namespace {

using namespace armies;
using enum SideKey;

/// One attacking unit in the middle, whose hero is ready, and an enemy unit at each place. The first is
/// always the nearest.
BattleState battlefield(SkillEffect effect, const std::vector<Vec2>& enemies) {
    BattleForce dfn;
    std::vector<BattleUnit> units{{.id = "own", .side = a}};
    for (const Vec2 place : enemies) {
        // The index of the new group serves as its squad number, which gives each enemy unit a
        // squad of its own.
        const int squad = static_cast<int>(dfn.groups.size());
        dfn.groups.push_back(idlers(1000, squad));
        units.push_back({.id = "foe", .side = b, .pos = place, .squads = {squad}});
    }
    return start({.groups = {soldiers(1000)}, .heroes = {hero(std::move(effect), 1000)}}, dfn,
                 {.rules = {}, .units = units});
}

struct Case {
    const char* what;
    AreaShape shape;
    std::vector<Vec2> enemies;
    std::vector<int> reached;  ///< units, in order; the attacker is unit 0
};

TEST(Areas, reach_the_units_of_their_shape) {
    using enum AreaShape;
    // In the first case the distances from the target are 0, 3, 1 and 2.7, so unit 2 comes fourth
    // and drops out. In the fan, (1, 1.7) lies 59.5° off the axis and (1, 1.8) 60.9°, while (2,
    // -3) is within the angle but 3.6 away. A chain measures each leap from the unit reached last:
    // 3 is near enough, 3.2 is not.
    const Case cases[]{
        {"nearest to the target first", circle_target, {{3, 0}, {6, 0}, {4, 0}, {5.7, 0}}, {1, 3, 4}},
        {"around the hero", circle_self, {{1, 0}, {0, 3}, {4, 0}, {0, -2}}, {1, 4, 2}},
        {"nobody near the hero", circle_self, {{5, 0}}, {}},
        {"a fan reaches its target however far", fan, {{9, 0}}, {1}},
        {"a fan opens by 60° to each side", fan, {{1, 0}, {1, 1.7}, {1, 1.8}, {-1, 0.5}, {2, -3}}, {1, 2}},
        {"a chain springs on from the last", chain, {{3, 0}, {6, 0}, {9, 0}, {12, 0}}, {1, 2, 3}},
        {"a chain without a neighbour", chain, {{3, 0}, {6.2, 0}}, {1}}};
    for (const Case& one : cases) {
        SkillEffect effect{.k = 1, .target = Aim{.shape = one.shape}};
        BattleState st = battlefield(effect, one.enemies);
        BattleSim::step(st);
        std::vector<int> reached;
        for (const auto& [unit, points] : st.log.at(0).area->targets) {
            reached.push_back(unit);
            // With k at 1 and no falloff set, each unit reached takes the whole raw blow, however
            // many there are.
            EXPECT_EQ(points, math::round(st.side(a).now.raw));
        }
        EXPECT_EQ(reached, one.reached) << one.what;
        EXPECT_EQ(st.side(a).heroes[0].best, static_cast<int>(one.reached.size()));
    }
}

TEST(Areas, several_targets_weaken_each_hit) {
    // Each further target takes 0.2 off every hit: 1 - 0.2 × 2 = 0.6 for three. Four would give
    // 0.4, but a hit never sinks below half here.
    for (const auto& [count, part] : {std::pair{1, 1.0}, {3, 0.6}, {4, 0.5}}) {
        std::vector<Vec2> enemies;
        for (int i = 0; i < count; ++i) enemies.push_back({1.0 + i / 10.0, 0});
        BattleState st = battlefield(
            {.k = 1, .target = Aim{.shape = AreaShape::circle_self, .max = 9, .falloff = 0.2}}, enemies);
        BattleSim::step(st);
        EXPECT_NEAR(st.side(a).skill_dmg, st.side(a).now.raw * part * count, 1e-6);
    }
}

TEST(Areas, friends_get_a_share_of_a_blessing) {
    const SkillEffect shield{.kind = SkillKind::shield,
                             .dur = 5,
                             .reduce = 0.2,
                             .target = Aim{.shape = AreaShape::circle_self, .who = AreaSide::ally}};
    BattleState st =
        start({.groups = {idlers(100, 0), idlers(100, 1), idlers(100, 2)}, .heroes = {hero(shield, 1000, 0)}},
              {.groups = {idlers(100)}},
              {.rules = {},
               .units = {{.id = "first", .squads = {0}},
                         {.id = "near", .pos = {2, 0}, .squads = {1}},
                         {.id = "far", .pos = {9, 0}, .squads = {2}}}});
    BattleSim::step(st);
    // A unit out of reach has no buffs at all, which is read as 0.
    const auto reduce_of = [&](std::size_t unit) {
        return st.units[unit].buffs.empty() ? 0 : st.units[unit].buffs[0].value;
    };
    EXPECT_NEAR(reduce_of(0), 0.2, 1e-9);
    // A friend gets 0.6 of what the hero's own unit gets: 0.2 × 0.6 = 0.12.
    EXPECT_NEAR(reduce_of(1), 0.12, 1e-9);
    EXPECT_EQ(reduce_of(2), 0);
    EXPECT_EQ(st.log.at(0).text, "Герой: «Умение» — задело 2 отряда, входящий урон −20% на 5 с");
}

TEST(Areas, a_stunned_unit_leaves_the_luck_of_the_others_alone) {
    const auto blow = [](bool first, bool second) {
        BattleState st =
            start({.groups = {soldiers(500, 0), soldiers(500, 1)}}, {.groups = {idlers(1000)}},
                  {.rules = {}, .units = {{.id = "first", .squads = {0}}, {.id = "second", .squads = {1}}}});
        // The step plays second 1, and a stun lasts through the second it names, so 1 means
        // stunned and 0 means free.
        st.units[0].stun_until = first ? 0 : 1;
        st.units[1].stun_until = second ? 0 : 1;
        BattleSim::step(st);
        return st.side(a).now.raw;
    };
    EXPECT_GT(blow(false, true), 0);
    // The sum fits only if a stunned unit still uses up its luck; otherwise the other unit would
    // draw different luck when fighting alone.
    EXPECT_NEAR(blow(true, true), blow(true, false) + blow(false, true), 1e-6);
}

TEST(Areas, survivors_leave_their_unit_behind) {
    const BattleState before = battlefield({.k = 1}, {{1, 0}, {2, 0}});
    // These groups and the hero still carry unit numbers from the battlefield, while the new
    // battle has no units, so start must reset them to -1.
    BattleState st = start({.groups = before.side(b).groups, .heroes = before.side(a).heroes},
                           {.groups = {soldiers(1000)}});
    BattleSim::step(st);
    EXPECT_EQ(st.side(a).groups[1].unit, -1);
    EXPECT_EQ(st.side(a).heroes[0].unit, -1);
}

}  // namespace
