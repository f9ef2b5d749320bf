/*
 * Checks how buildings gather resources, how these are collected, what races lose and what counts
 * as affordable. Production follows from the time passed, so the tests wait on the clock and then
 * ask or collect. The amounts are fractions, while the counts returned are whole numbers.
 */
#include "game/city/resources.h"

#include <gtest/gtest.h>

#include "city.h"

namespace {

double food(const City& city) { return city.state.resources.get(Resource::food); }

}  // namespace

TEST(Resources, buildings_fill_up_to_their_cap) {
    City city;
    city.tables.game.prod_mult[Resource::food] = 1.5;
    city.state.al_buffs[Bonus::food_prod] = 0.25;
    city.wait(30 * 60);
    // The farm makes 100 an hour, so half an hour gives 50 × 1.5 × 1.25 = 93.75: the multiplier
    // and the buff are multiplied with each other.
    EXPECT_DOUBLE_EQ(rules::stored(city.state, "farm"), 93.75);
    city.wait(7 * 86400);
    EXPECT_DOUBLE_EQ(rules::stored(city.state, "farm"), 1500);
    EXPECT_EQ(rules::stored(city.state, "mine"), 0) << "not built";
    EXPECT_EQ(rules::prod_rate(city.state, "barracks"), 0);
}

TEST(Resources, collecting_takes_all_and_drops_less_than_one) {
    City city;
    const double before = food(city);
    // At 100 an hour one food takes 36 seconds, so this leaves 0.6 waiting. Collecting it returns
    // 0, yet empties the farm.
    city.wait(0.6 * 36);
    EXPECT_EQ(rules::collect(city.state, "farm", false), 0);
    city.wait(3.5 * 36);
    EXPECT_EQ(rules::collect(city.state, "farm", false), 3);
    // The city is credited with the full 3.5, while the call returns 3 and the toast rounds to 4.
    EXPECT_DOUBLE_EQ(food(city), before + 3.5) << "what was too little is gone";
    EXPECT_EQ(city.news(), (std::vector<std::string>{"+4 еда", "[collect]"}));
    EXPECT_EQ(rules::collect(city.state, "farm", false), 0);
    EXPECT_EQ(rules::collect(city.state, "barracks", false), 0);
    EXPECT_EQ(city.news(), std::vector<std::string>{});
    EXPECT_EQ(city.state.stats.get(Counter::collect), 1);
}

TEST(Resources, all_are_collected_with_one_toast) {
    City city;
    city.state.buildings["mine"] = 1;
    const std::pair<BuildingId, double> waiting[] = {
        {"farm", 10.4}, {"sawmill", 0}, {"quarry", 3.9}, {"mine", 0.5}};
    for (const auto& [key, amount] : waiting) {
        BuildingLevel& level = *city.building(key).levels.begin();
        level.per_hour = amount;
        city.tables.game.prod_mult[*level.produces] = 1;
    }
    city.wait(3600);
    rules::collect_all(city.state);
    // Each amount is rounded down before adding: 10 + 3 = 13, although 14.3 came in. The mine's
    // 0.5 is too little to count, so two buildings were collected.
    EXPECT_EQ(city.news(), std::vector<std::string>{"Собрано ресурсов: 13"});
    EXPECT_EQ(city.state.stats.get(Counter::collect), 2);
    EXPECT_DOUBLE_EQ(food(city), 1e6 + 10.4);
}

TEST(Resources, races_have_their_weaknesses) {
    for (const auto& [race, bonus, malus] : {std::tuple{Race::elves, Bonus::wall_hp, 0.1},
                                             {Race::dwarves, Bonus::march_speed, 0.1},
                                             {Race::orcs, Bonus::all_def, 0.05}}) {
        City city(race);
        city.tables.races[race].bonus[bonus] = 0.5;
        city.state.war_buffs[bonus] = 0.25;
        city.state.holy_buffs[bonus] = 0.125;
        // Bonuses from the race table and both buffs add up, 0.5 + 0.25 + 0.125 = 0.875, and the
        // weakness of the race is subtracted afterwards.
        EXPECT_DOUBLE_EQ(rules::race_bonus(city.state, bonus), 0.875 - malus);
        EXPECT_EQ(rules::race_bonus(city.state, Bonus::loot), 0);
    }
}

TEST(Resources, a_hair_too_little_is_enough) {
    City city;
    city.state.resources = {{Resource::wood, 100}};
    // The margin lies between 0.009 and 0.02, so that rounding errors do not block a purchase. A
    // resource without an entry, such as mana below, counts as zero.
    EXPECT_TRUE(rules::can_afford(city.state, {{Resource::wood, 100.009}}));
    EXPECT_FALSE(rules::can_afford(city.state, {{Resource::wood, 100.02}}));
    EXPECT_FALSE(rules::can_afford(city.state, {{Resource::wood, 1}, {Resource::mana, 1}}));
}
