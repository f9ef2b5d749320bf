/*
 * Checks the arena's ratings, its choice of defenders, the squads they lead and the replay of a
 * duel. Heroes are handed over as lists of ids, whose order decides which squad is whose.
 */
#include "game/season/arena.h"

#include <gtest/gtest.h>

#include "content/heroes.h"
#include "tests/game/city.h"

TEST(Arena, ratings_move_by_what_was_expected) {
    // The changes fit an Elo formula with a factor of 32: 1400 against 1000 is expected to score
    // 10/11, so a win brings 32/11, about 3, and a defeat costs 29. At 2000 against 1000 a win
    // would round to 0, but the least change is 1.
    const struct {
        double attacker, defender;
        bool win;
        int change;
    } fights[] = {{1000, 1000, true, 16},   {1000, 1000, false, -16}, {1400, 1000, true, 3},
                  {1400, 1000, false, -29}, {2000, 1000, true, 1},    {1000, 2000, false, -1},
                  {1120, 980, true, 10},    {1120, 980, false, -22}};
    for (const auto& [attacker, defender, win, change] : fights)
        EXPECT_EQ(arena::rating_change(attacker, defender, win), change) << attacker << " " << defender;
}

TEST(Arena, the_best_heroes_defend_who_has_chosen_none) {
    City city;
    GameState& state = city.state;
    state.heroes.clear();
    std::vector<HeroId> all;
    for (const Hero* const hero : data().race_heroes(Race::humans)) {
        all.push_back(hero->id);
        // The first five get levels 11, 12, 13, 10 and 11. So all[2] and all[1] lead, and all[0]
        // comes before its equal all[4].
        state.heroes[hero->id].level = 10 + static_cast<int>(all.size()) % 4;
    }
    ASSERT_GE(all.size(), 5U);
    EXPECT_EQ(arena::defenders(state, {"nobody"}), (std::vector<HeroId>{all[2], all[1], all[0]}));
    // Unknown and repeated heroes drop out, and a choice of two is not filled up to three.
    EXPECT_EQ(arena::defenders(state, {"nobody", all[4], all[4], all[0]}),
              (std::vector<HeroId>{all[4], all[0]}));

    // The soldiers are 600 + 30 * level, as 600 + 420 = 1020 at level 14. Levels 15 and 25 each
    // raise the tier by one.
    const std::pair<int, double> squads[] = {{14, 1020}, {15, 1050}, {20, 1200}, {25, 1350}};
    for (const auto& [level, soldiers] : squads) {
        state.heroes[all[0]].level = level;
        const BattleForce force = arena::squads(state, {all[1], all[0]});
        ASSERT_EQ(force.groups.size(), 2U);
        EXPECT_EQ(force.groups[1].squad, 1);
        EXPECT_EQ(force.groups[1].count, soldiers);
        EXPECT_EQ(force.groups[1].key->tier, 1 + (level >= 15) + (level >= 25));
    }
}

TEST(Arena, a_duel_shows_who_begins_with_rage) {
    City city;
    GameState& state = city.state;
    const HeroId hero = state.heroes.begin()->first;
    state.heroes[hero].level = 30;
    const ArenaReplay replay = arena::duel(state, {hero}, state, {hero});
    ASSERT_EQ(replay.heroes_a.size(), 1U);
    EXPECT_GE(replay.heroes_a[0].rage, city.tables.game.arena.rage_start);
    EXPECT_GT(replay.frames.size(), 5U);
    EXPECT_FALSE(replay.events.empty());
    // The same duel must give the same replay down to its text, so nothing in it may depend on
    // chance that differs between runs.
    EXPECT_EQ(json::text(replay), json::text(arena::duel(state, {hero}, state, {hero})));

    const ArenaReplay won = arena::duel(state, {hero}, state, {});
    EXPECT_TRUE(won.win);
    EXPECT_FALSE(arena::duel(state, {}, state, {hero}).win);
}
