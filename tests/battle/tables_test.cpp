/*
 * Fights battles with the real tables of data/ to see that their numbers keep the balance a
 * beginner meets. The tables are loaded once for the suite and read through data(). Armies are
 * turned into groups by npc_groups, and outcomes are judged over ten seeds, so that one lucky
 * fight proves nothing.
 */
#include <gtest/gtest.h>

#include "battle/battle_sim.h"
#include "content/data.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/races.h"
#include "content/troops.h"
#include "content/world.h"

namespace {

/// What the tables in data/ promise a beginner, without the bonuses that his city adds.
class Tables : public testing::Test {
  protected:
    // Runs before the first test of the suite; the tests rely on data() being set here.
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    // Counts the attacker's wins with seeds 0 to 9. The expectations are 10 or 0, so a single odd
    // outcome fails them.
    static int wins_of_ten(const BattleForce& att, const BattleForce& dfn) {
        int wins = 0;
        for (std::uint32_t seed = 0; seed < 10; ++seed)
            wins += BattleSim::fight(att, dfn, {.seed = seed, .quick = true}).att_win;
        return wins;
    }
    static BattleForce army(Army army) { return {.groups = npc_groups(army)}; }
};

TEST_F(Tables, armies_become_groups_in_their_order) {
    const std::vector<BattleGroup> groups = npc_groups(
        {{{TroopType::mage, 2}, 10}, {{TroopType::siege, 1}, 0.6}, {{TroopType::archer, 1}, 1}}, 0.2);
    // 0.6 of a siege engine makes no group, so the archers move up to index 1.
    ASSERT_EQ(groups.size(), 2u);
    EXPECT_EQ(groups[0].key->text(), "mage:2");
    EXPECT_EQ(groups[0].hp, data().troop_tier(TroopType::mage, 2).hp);
    EXPECT_EQ(groups[0].pierce, 0.3);
    EXPECT_EQ(groups[1].pierce, 0);
    EXPECT_EQ(groups[1].bonus_def, 0.2);
}

TEST_F(Tables, the_first_troops_and_hero_beat_the_first_patrol) {
    for (const Race race : RACE_KEYS) {
        const Hero& hero = data().heroes.at(data().races[race].start_hero);
        BattleForce first = army(data().game.start.troops);
        first.heroes = {
            {.id = hero.id, .name = hero.name, .skill = {hero.active_skill.name, hero.active_skill.effect}}};
        EXPECT_EQ(wins_of_ten(first, army(data().camp("goblin_0")->army)), 10) << hero.name;
    }
}

TEST_F(Tables, a_few_soldiers_take_no_spring) {
    EXPECT_EQ(wins_of_ten(army({{{TroopType::infantry, 1}, 40}}), army(data().game.mana_guards.at(1))), 0);
}

TEST_F(Tables, every_type_beats_those_it_counters) {
    for (const TroopType type : TROOP_TYPES)
        for (const auto& [target, k] : data().troops.counter[type]) {
            // The table also holds factors that give no advantage; those pairs promise no winner.
            if (k <= 1) continue;
            const BattleForce strong = army({{{type, 1}, 1000}}), weak = army({{{target, 1}, 1000}});
            EXPECT_EQ(wins_of_ten(strong, weak), 10) << name_of(type) << " against " << name_of(target);
            // The same pair is fought with the roles swapped, so that the win cannot come from
            // merely being the attacker.
            EXPECT_EQ(wins_of_ten(weak, strong), 0) << name_of(target) << " against " << name_of(type);
        }
}

}  // namespace
