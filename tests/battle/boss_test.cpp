/*
 * Sets small armies against a behemoth and steps to the seconds in which its special power acts.
 * The behemoth is the first group of side b and its count is its health, so harm and healing are
 * read as changes of that count. Which power it has depends on the id given to against.
 */
#include <gtest/gtest.h>

#include "content/game.h"
#include "content/world.h"
#include "tests/battle/armies.h"

namespace {

using namespace armies;
using enum SideKey;

BattleState against(const char* behemoth, BattleForce att, double hp_left = 1e6, int max_t = 180) {
    const Behemoth row{.id = behemoth, .name = "Чудище", .hp = 1e6, .atk = 100, .def = 0};
    auto [force, boss] = BattleSim::boss_setup(row, hp_left, {});
    return start(std::move(att), force, {.rules = {}, .max_t = max_t, .boss = boss});
}

TEST(Boss, some_troops_hardly_harm_it) {
    const auto harm = [](const char* behemoth, TroopType type) {
        BattleState st = against(behemoth, {.groups = {soldiers(1000, 0, type)}});
        BattleSim::step(st);
        return 1e6 - st.side(b).groups[0].count;
    };
    using enum TroopType;
    // 1000 soldiers × 10 attack × 0.05 = 500; the factor for large bodies, 0.61 at this size, is
    // not applied.
    EXPECT_NEAR(harm("dragon", mage), 500, 500 * BattleSim::LUCK);  // and its size is no drawback
    // The comparison can be exact because both battles draw the same luck.
    EXPECT_NEAR(harm("dragon", infantry), harm("dragon", mage) / 2, 1e-6);
    EXPECT_NEAR(harm("golem", archer), harm("golem", infantry) / 2, 1e-6);
    EXPECT_NEAR(harm("troll", archer), harm("troll", infantry), 1e-6);
}

TEST(Boss, the_time_is_on_its_side) {
    // These are points of health, not shares. With 1 left the boss still stands when the single
    // second is over and wins; with 0.5 it counts as fallen.
    for (const auto& [left, winner] : {std::pair{1.0, b}, {0.5, a}}) {
        BattleState st = against("troll", {.groups = {idlers(1000)}}, left, 1);
        BattleSim::step(st);
        EXPECT_EQ(st.winner, winner);
    }
}

TEST(Boss, the_troll_heals) {
    BattleState st = against("troll", {.groups = {idlers(1000)}});
    run(st, 20);
    // One healing of 3% of 1e6 adds 30,000, even above the health it started with.
    EXPECT_EQ(st.side(b).groups[0].count, 1.03e6);
    EXPECT_EQ(st.log.at(0).text, "Чудище: «Живучесть тролля» — +30 000 здоровья");
}

TEST(Boss, the_golem_stuns) {
    BattleState st = against("golem", {.groups = {soldiers(1000)}, .heroes = {hero({})}});
    run(st, 17);
    const double rage = st.side(a).heroes[0].rage;
    // The four steps are seconds 18 to 21: the army strikes, stands stunned for two seconds and
    // strikes again. Only in second 21 does the rage pass its value after second 17.
    for (const bool strikes : {true, false, false, true}) {
        BattleSim::step(st);
        EXPECT_EQ(st.side(a).now.raw > 0, strikes) << st.t;
        EXPECT_EQ(st.side(a).heroes[0].rage > rage, st.t == 21) << st.t;
    }
}

TEST(Boss, the_dragon_breathes_on_those_who_stand_low) {
    BattleState st =
        against("dragon", {.groups = {idlers(500, 0, TroopType::mage), idlers(500, 0, TroopType::archer)}});
    run(st, 14);
    const double mages = st.side(a).groups[0].count, archers = st.side(a).groups[1].count;
    BattleSim::step(st);
    const double blow = (mages - st.side(a).groups[0].count) / mages;
    // The breath is worth 4 blows on the whole army but falls on the archers alone, who are half
    // of it. That makes 8 times the share, plus the ordinary blow that the mages take as well.
    EXPECT_NEAR((archers - st.side(a).groups[1].count) / archers, 9 * blow,
                blow / 10);  // 4 blows of the whole army
}

}  // namespace
