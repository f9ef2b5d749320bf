/*
 * Checks the price, the duration, the conditions and the effects of research. Each test writes its
 * own figures into the city's tables, so the expected values follow from the test and not from the
 * game's balance.
 */
#include "game/city/research.h"

#include <gtest/gtest.h>

#include "city.h"

TEST(Research, costs_grow_in_whole_tens) {
    City city;
    ResearchItem& item = city.research("armor");
    struct Case {
        double base, growth;
        int level;
        double cost;
    };
    // Cost is base × growth to the power of the level, rounded up to tens: 333 gives 340. The last
    // case needs some tolerance, because 1.3 squared is a hair above 1.69 in doubles and a bare
    // rounding up would make 1700 of it.
    for (const Case& c :
         {Case{1000, 1.5, 0, 1000}, {1000, 1.5, 2, 2250}, {333, 1.5, 0, 340}, {1000, 1.3, 2, 1690}}) {
        item.cost = {{Resource::food, c.base}};
        city.tables.research.cost_growth = c.growth;
        city.state.research["armor"] = c.level;
        EXPECT_EQ(rules::research_cost(city.state, "armor"), (Resources{{Resource::food, c.cost}})) << c.base;
    }
}

TEST(Research, takes_the_time_of_its_level) {
    City city;
    city.tables.research.time_s = {100, 200, 300};
    city.state.al_buffs[Bonus::build_speed] = 0.1;
    city.research("construction").per_level = 0.5;
    city.state.research["construction"] = 1;
    // The buff of 0.1 takes a tenth off, so 100 s become 90, and the 0.5 of construction has no
    // part in it. Levels beyond the table use its last entry: level 7 takes 300 s less a tenth,
    // 270.
    for (const auto& [level, seconds] : {std::pair{0, 90}, {1, 180}, {2, 270}, {7, 270}}) {
        city.state.research["armor"] = level;
        EXPECT_EQ(rules::research_time(city.state, "armor"), seconds);
    }
}

TEST(Research, one_at_a_time_as_the_academy_allows) {
    City city;
    GameState& state = city.state;
    ResearchItem& armor = city.research("armor");
    armor.academy = 2;
    armor.max = 4;
    const auto why = [&] { return rules::research_block(state, "armor"); };
    EXPECT_EQ(why(), "Постройте академию");
    state.buildings["academy"] = 3;
    // The academy needed rises with the level reached: at level 2 it is 4, while at level 1 the
    // built level 3 is enough.
    state.research["armor"] = 2;
    EXPECT_EQ(why(), "Нужно: Академия 4");
    state.research["armor"] = 4;
    EXPECT_EQ(why(), "Изучено полностью");
    state.research["armor"] = 1;
    state.resources.clear();
    EXPECT_EQ(why(), "Не хватает ресурсов");
    for (const Resource res : RES_KEYS) state.resources[res] = 1e6;
    EXPECT_EQ(why(), "");

    ASSERT_TRUE(rules::start_research(state, "armor"));
    EXPECT_EQ(rules::research_block(state, "weapons"), rules::ACAD_BUSY);
    // Plays exactly as long as the queue entry lasts, so the research must be complete at its end
    // and not a second later.
    city.play(static_cast<double>(state.research_queue.end - state.research_queue.start));
    EXPECT_EQ(rules::research_level(state, "armor"), 2);
    EXPECT_EQ(state.stats.get(Counter::research), 1);
    EXPECT_EQ(city.news(), std::vector<std::string>{"Исследование: " + armor.name + ", 2 ур."});
}

TEST(Research, effects_add_up) {
    City city;
    for (const ResearchId id : {ResearchId("armor"), ResearchId("weapons")}) {
        city.research(id).effect = Bonus::all_atk;
        city.research(id).per_level = 0.125;
    }
    city.state.research = {{"armor", 2}, {"weapons", 1}, {"medicine", 5}};
    // 2 × 0.125 + 1 × 0.125 = 0.375. These fractions are exact in binary, so plain equality will
    // do; medicine adds nothing to this bonus.
    EXPECT_EQ(rules::research_bonus(city.state, Bonus::all_atk), 0.375);
}
