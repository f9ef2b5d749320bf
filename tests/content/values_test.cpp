#include <gtest/gtest.h>

#include "content/tables.h"

// Values that the tables write in a form of their own.

TEST(WeekTime, is_a_day_and_perhaps_a_time) {
    const std::pair<const char*, int> cases[] = {{"mon 00:00", 0}, {"sat 19:05", 5 * 1440 + 19 * 60 + 5}};
    for (const auto& [text, minute] : cases) {
        ASSERT_TRUE(WeekTime::parse(text)) << text;
        EXPECT_EQ(WeekTime::parse(text)->minute, minute);
        EXPECT_EQ(WeekTime::parse(text)->text(), text);
    }
    EXPECT_EQ(WeekTime::parse("tue")->minute, 1440);
    EXPECT_EQ(WeekTime::parse("tue 7")->minute, 1440 + 7 * 60);
    for (const char* const text :
         {"", "sut 19:00", "sat 24:00", "sat 19:60", "sat 19:", "sat -1:00", "sat  7"})
        EXPECT_FALSE(WeekTime::parse(text)) << text;
}

TEST(CardValue, grows_evenly_to_the_fifth_level) {
    CardValue value;
    ASSERT_EQ(json::parse("[0.1, 0.3]", value), std::nullopt);
    EXPECT_DOUBLE_EQ(value.at(3), 0.2);
    EXPECT_DOUBLE_EQ(value.at(0), 0.1);
    EXPECT_DOUBLE_EQ(value.at(9), 0.3);
    ASSERT_EQ(json::parse("0.25", value), std::nullopt);
    EXPECT_DOUBLE_EQ(value.at(4), 0.25);
}

TEST(ArtifactStat, is_read_from_its_text) {
    const auto stat = ArtifactStat::parse("+12% защиты кавалерии");
    ASSERT_TRUE(stat);
    EXPECT_EQ(stat->effect, Bonus::cavalry_def);
    EXPECT_DOUBLE_EQ(stat->share, 0.12);
    EXPECT_EQ(ArtifactStat::parse("+8% здоровья отряда")->effect, Bonus::all_hp);
    for (const char* const text : {"", "12% атаки магов", "+% атаки магов", "+5% атаки магов.", "+5% атаки"})
        EXPECT_FALSE(ArtifactStat::parse(text)) << text;
}

TEST(Garrison, can_be_one_of_the_kingdoms_armies_several_times_over) {
    const auto tables = Tables::read("data");
    GateInfo& gate = tables->world.gates[GateKind::pass1];
    gate.garrison = {.guard = "wardens", .x = 2.5};
    tables->game.kingdom.armies["wardens"] = {{{TroopType::mage, 2}, 100}};
    tables->settle();
    EXPECT_EQ(gate.garrison.army, (Army{{{TroopType::mage, 2}, 250}}));
}
