/*
 * Checks how an army is put together before it leaves, what is foretold of its march, and how many
 * soldiers it has during a fight. A Composition is made from the state by compose, changed by the
 * player's choices and brought up to date by recompose when the state has moved on. It is a copy
 * that does not follow the state by itself. The heroes' limits are made equal, so that the
 * expected numbers can be added up by hand.
 */
#include "game/march/composition.h"

#include <gtest/gtest.h>

#include "game/march/prospects.h"
#include "game/march/status.h"
#include "meadow.h"

namespace {

constexpr Troop ARCHER{TroopType::archer, 1}, BEST{TroopType::cavalry, 3};

/// Each hero leads 3000 soldiers.
class Muster : public Meadow {
  public:
    Muster() {
        tables.game.march_cap_base = 3000;
        tables.game.march_cap_per_town_hall = 0;
        for (Hero& other : tables.heroes) {
            other.passive.clear();
            // Looking a hero up by id also gives him to the player, so there are enough for three
            // squads. Passives and talents are cleared because they could raise the limit.
            state.heroes[other.id].talents.clear();
        }
    }
};

double size(const Squad& squad) { return army_size(squad.troops); }

}  // namespace

TEST(Composition, fills_squads_one_after_the_other) {
    Muster city;
    city.state.troops = {{Meadow::FOOT, 5000}, {ARCHER, 2000.5}};
    const Composition army = rules::compose(city.state, 3);
    // 5000 and 2000 soldiers fill squads of 3000 in order: 3000, then 2000 + 1000, then the last
    // 1000. Half an archer stays at home, and a type that is not taken keeps its entry with 0.
    EXPECT_EQ(army.squads[0].troops, (Army{{Meadow::FOOT, 3000}, {ARCHER, 0}}));
    EXPECT_EQ(army.squads[1].troops, (Army{{Meadow::FOOT, 2000}, {ARCHER, 1000}}));
    EXPECT_EQ(army.squads[2].troops, (Army{{Meadow::FOOT, 0}, {ARCHER, 1000}}));
    EXPECT_NE(army.squads[0].hero, army.squads[1].hero);
    EXPECT_NE(army.squads[1].hero, army.squads[2].hero);

    const Composition none = rules::compose(city.state, 1);
    city.state.troops.clear();
    EXPECT_TRUE(rules::chosen_squads(rules::compose(city.state, 3)).empty());
    // It was composed before the troops were cleared and keeps its 3000.
    EXPECT_EQ(size(none.squads[0]), 3000);
}

TEST(Composition, never_chooses_more_than_can_go) {
    Muster city;
    GameState& state = city.state;
    state.troops = {{Meadow::FOOT, 2000}, {ARCHER, 2000}, {BEST, 500}};
    Composition army = rules::compose(state);
    rules::choose_soldiers(state, army, BEST, 400);
    // compose has already taken 2000 foot and 1000 archers, and a choice does not push others out.
    EXPECT_EQ(army.squad().troops.get(BEST), 0) << "the squad is full";
    rules::choose_soldiers(state, army, ARCHER, 700.9);
    rules::choose_soldiers(state, army, BEST, 400);
    // A choice replaces the former number and is rounded down. With 700 archers there is room for
    // 300 of the 400 asked for.
    EXPECT_EQ(army.squad().troops, (Army{{Meadow::FOOT, 2000}, {ARCHER, 700}, {BEST, 300}}));

    rules::choose_most(state, army);
    EXPECT_EQ(army.squad().troops, (Army{{Meadow::FOOT, 2000}, {ARCHER, 500}, {BEST, 500}}))
        << "the best first";

    // Some have left meanwhile, and others have come.
    state.troops = {{Meadow::FOOT, 1500}, {ARCHER, 2000}, {{TroopType::mage, 1}, 10}};
    rules::recompose(state, army);
    // Choices are cut to what is still there but not filled up again: 1000 more could go, yet the
    // archers stay at 500 and the newcomers at 0.
    EXPECT_EQ(army.squad().troops,
              (Army{{Meadow::FOOT, 1500}, {ARCHER, 500}, {BEST, 0}, {{TroopType::mage, 1}, 0}}));
}

TEST(Composition, waits_for_whoever_comes_home) {
    Muster city;
    GameState& state = city.state;
    state.troops = {{Meadow::FOOT, 31}};
    March out{.id = "m1"};
    // One march under all heroes leaves nobody at home to lead.
    for (const auto& [id, hero] : state.heroes) out.squads.push_back({.hero = id});
    state.marches = {out};
    // The second is a copy in which the player will choose for himself; the first stays as
    // composed.
    Composition army = rules::compose(state), chosen = army;
    ASSERT_EQ(army.squad().hero, HeroId());
    rules::choose_soldiers(state, chosen, Meadow::FOOT, 5);

    state.marches.clear();
    state.troops = {{Meadow::FOOT, 80}};
    for (Composition* const each : {&army, &chosen}) {
        rules::recompose(state, *each);
        EXPECT_NE(each->squad().hero, HeroId());
    }
    // An untouched composition grows with the troops from 31 to 80, while a number chosen by hand
    // stays.
    EXPECT_EQ(size(army.squad()), 80) << "nobody has chosen anything else";
    EXPECT_EQ(size(chosen.squad()), 5);
}

TEST(Composition, takes_all_that_the_hero_of_a_preset_leads) {
    Muster city;
    GameState& state = city.state;
    const HeroId better = (state.heroes.begin() + 1)->first;
    // The one hero with a passive leads 3000 * 1.1 = 3300, just the size of the preset below.
    std::ranges::find(city.tables.heroes, better, &Hero::id)->passive = {{Bonus::capacity, 0.1, {}}};
    state.troops = {{Meadow::FOOT, 5000}, {ARCHER, 5000}};
    const Army saved{{Meadow::FOOT, 2000}, {ARCHER, 1300}};
    ASSERT_TRUE(action::save_preset(state, 0, OrNone<HeroId>(better), OrNone<HeroId>(), saved));

    Composition army = rules::compose(state);
    army.squad().hero = city.hero;
    // The result is an optional: false means all soldiers were there, true that some were missing,
    // and empty that there is no such preset. Measured by a hero who leads 3000, the preset would
    // lose 300, so its own hero has to be set before the soldiers are counted.
    EXPECT_EQ(rules::choose_preset(state, army, 0), false);
    EXPECT_EQ(army.squad().troops, saved);
    EXPECT_EQ(army.squad().hero, better);
    EXPECT_FALSE(rules::choose_preset(state, army, 1)) << "there is none";

    state.troops[ARCHER] = 650;
    EXPECT_EQ(rules::choose_preset(state, army, 0), true);
    EXPECT_EQ(army.squad().troops, (Army{{Meadow::FOOT, 2000}, {ARCHER, 650}}));
}

TEST(Prospects, are_what_then_happens) {
    Meadow land;
    GameState& state = land.state;
    const Id camp = land.put(ObjectKind::camp, land.beside_home(15, 0),
                             [](MapObject& object) { object.sub = "goblin_0"; });
    const Id node = land.put(ObjectKind::node, land.beside_home(0, 20), [](MapObject& object) {
        object.sub = "food", object.level = 1, object.left = 8000;
    });
    Prospects prospects;
    const std::vector<Squad> squads{{.hero = land.hero, .troops = {{Meadow::FOOT, 300}}}};
    // Each round asks for a forecast, sends the march and compares the two, first for a camp and
    // then for a node.
    for (const auto& [target, kind] : {std::pair(camp, MarchKind::attack), {node, MarchKind::gather}}) {
        const MarchProspect seen = prospects.of(state, target, kind, {}, squads, false);
        EXPECT_EQ(seen.refusal, "");
        const Id id = land.send(target, kind);
        EXPECT_EQ(seen.seconds, static_cast<double>(land.march(id).arrive - state.now()));
        // The same question follows after the state has changed, so the earlier answers are
        // dropped first.
        prospects.forget();
        const MarchProspect then = prospects.of(state, target, kind, {}, squads, false);
        const Call sent =
            action::send_march(state, MarchTarget(target), squads[0].troops, OrNone<HeroId>(land.hero), kind);
        // The foretold refusal must be word for word what sending the march really answers.
        EXPECT_EQ(then.refusal, sent.text) << "its hero is out";
        EXPECT_NE(then.refusal, "");
        // Brings the hero home for the next round.
        state.marches.clear();
    }
}

TEST(MarchStatus, counts_soldiers_in_the_middle_of_a_fight) {
    Meadow land;
    const Id camp = land.put(ObjectKind::camp, land.beside_home(15, 0),
                             [](MapObject& object) { object.sub = "goblin_2"; });
    const Id id = land.send(camp, MarchKind::attack, 400);
    EXPECT_EQ(rules::soldiers_now(land.state, land.march(id)), 400);
    land.arrive(id);
    // Taken on arrival, before the fight has gone on. Five seconds later there must be fewer
    // soldiers, but some left, so losses show while the fight runs and not just at its end.
    const std::int64_t before = rules::soldiers_now(land.state, land.march(id));
    land.play(5);
    EXPECT_LT(rules::soldiers_now(land.state, land.march(id)), before);
    EXPECT_GT(rules::soldiers_now(land.state, land.march(id)), 0);
}
