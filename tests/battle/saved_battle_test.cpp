#include <gtest/gtest.h>

#include "tests/battle/random_battle.h"

namespace {

BattleState reloaded(const BattleState& st) {
    BattleState copy;
    const auto fault = json::parse(json::text(st, Form::store), copy, {.form = Form::store});
    EXPECT_FALSE(fault) << fault->text();
    return copy;
}

TEST(Battles, GoOnAlikeWhenTheyAreSavedAndLoadedEverySecond) {
    for (int number = 0; number < 60; ++number) {
        const RandomBattle battle(number);
        BattleState whole = BattleSim::start(battle.att, battle.dfn, battle.opts);
        BattleState saved = whole;
        while (!whole.over) {
            if (whole.t == 5)
                for (BattleState* const st : {&whole, &saved})
                    BattleSim::reinforce(*st, SideKey::a, battle.att, "Сосед", BattleUnit{.id = "third"});
            BattleSim::step(whole);
            saved = reloaded(saved);
            BattleSim::step(saved);
        }
        EXPECT_TRUE(saved == whole) << "battle " << number;
    }
}

TEST(Battles, GoTheSameWayWithoutATrace) {
    for (int number = 0; number < 60; ++number) {
        RandomBattle battle(number);
        const BattleResult traced = BattleSim::fight(battle.att, battle.dfn, battle.opts);
        battle.opts.quick = true;
        const BattleResult quick = BattleSim::fight(battle.att, battle.dfn, battle.opts);
        EXPECT_EQ(traced.seconds, quick.seconds);
        EXPECT_TRUE(traced.att == quick.att && traced.def == quick.def) << "battle " << number;
        EXPECT_TRUE(quick.log.empty());
        EXPECT_EQ(quick.frames.size(), 1u);
    }
}

}  // namespace
