/*
 * Checks that a battle survives being stored as JSON, that a damaged stored state is reported, and
 * that a fight without a trace ends like one with it. The first test steps two copies of a battle
 * side by side, one of them rebuilt from its own text before each step. The second spoils one part
 * of a sound state at a time and looks for a fault from the parser.
 */
#include <gtest/gtest.h>

#include "tests/battle/random_battle.h"

namespace {

// A fault fails the test without ending it. Its text is asked for only when there is one.
BattleState reloaded(const BattleState& st) {
    BattleState copy;
    const auto fault = json::parse(json::text(st, Form::store), copy, {.form = Form::store});
    EXPECT_FALSE(fault) << fault->text();
    return copy;
}

TEST(Battles, go_on_alike_when_they_are_saved_and_loaded_every_second) {
    for (int number = 0; number < 60; ++number) {
        const RandomBattle battle(number);
        BattleState whole = BattleSim::start(battle.att, battle.dfn, battle.opts);
        BattleState saved = whole;
        // Only the unsaved battle ends the loop. Both take the same number of steps, so a
        // difference that arises in any second is still there to be seen in the comparison at the
        // end.
        while (!whole.over) {
            // The help joins both states before the same step, so the saved one must also carry a
            // unit that was not there at the start. A battle that ends sooner gets no help.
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

TEST(Battles, are_refused_when_they_name_what_they_lack) {
    using enum SideKey;
    const BattleGroup soldiers{.key = Troop{TroopType::archer, 1}, .count = 100, .atk = 10};
    // Side a has the one hero and side b has none; units 0 and 1 exist. The cases below are valid
    // or broken by these counts.
    const BattleState good =
        BattleSim::start({.groups = {soldiers}, .heroes = {{.name = "Герой"}}}, {.groups = {soldiers}},
                         {.rules = {}, .units = {{.id = "march"}, {.id = "camp", .side = b}}});
    // Each case damages its own copy, so the cases do not add up.
    const auto is_refused = [&](auto damage) {
        BattleState st = good, read;
        damage(st);
        return json::parse(json::text(st, Form::store), read, {.form = Form::store}).has_value();
    };
    EXPECT_FALSE(is_refused([](BattleState&) {}));
    // Hero 0 and unit 1 both exist, so this pulse is accepted. It shows that the refusals below
    // come from the wrong index and not from having a pulse.
    EXPECT_FALSE(is_refused([](BattleState& st) { st.side(a).pulses = {{.hero = 0, .unit = 1}}; }));

    EXPECT_TRUE(is_refused([](BattleState& st) { st.side(a).pulses = {{.hero = 1}}; }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.side(b).pulses = {{.hero = 0}}; }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.side(a).pulses = {{.hero = -1}}; }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.side(a).heroes[0].unit = 2; }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.side(b).groups[0].unit = -2; }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.side(b).groups[0].key.reset(); }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.units[0].target = 2; }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.units.resize(33); }));
    EXPECT_TRUE(is_refused([](BattleState& st) { st.boss.emplace(), st.side(b).groups.clear(); }));
}

TEST(Battles, go_the_same_way_without_a_trace) {
    for (int number = 0; number < 60; ++number) {
        RandomBattle battle(number);
        const BattleResult traced = BattleSim::fight(battle.att, battle.dfn, battle.opts);
        // Nothing but this flag differs between the two fights.
        battle.opts.quick = true;
        const BattleResult quick = BattleSim::fight(battle.att, battle.dfn, battle.opts);
        EXPECT_EQ(traced.seconds, quick.seconds);
        EXPECT_TRUE(traced.att == quick.att && traced.def == quick.def) << "battle " << number;
        EXPECT_TRUE(quick.log.empty());
        EXPECT_EQ(quick.frames.size(), 1u);
    }
}

}  // namespace
