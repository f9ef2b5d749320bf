/*
 * Checks why an upgrade is refused, how long it takes and what a building yields around it. Tests
 * change the tables and the state of a fresh city and then ask the rules. Where time matters, wait
 * moves only the clock, while play also runs a tick, which finishes what is due.
 */
#include "game/city/buildings.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/city/resources.h"

namespace {

std::string missing(const City& city, BuildingId key) {
    std::string list;
    for (const Requirement& need : rules::missing_requirements(city.state, key))
        list += std::string(need.key.text()) + ' ' + std::to_string(need.level) + ' ';
    return list;
}

}  // namespace

TEST(Buildings, the_first_obstacle_is_named) {
    City city(Race::elves);
    GameState& state = city.state;
    const BuildingId tower = "watchtower";
    // Index 3 is level 4, since levels start at 1.
    city.building(tower).levels.begin()[3].needs = {{"wall", 2}, {"embassy", 1}};
    const auto why = [&] { return rules::upgrade_block(state, tower); };

    // Several obstacles stand at once, and each step below removes the one just named so that the
    // next shows. The order is: already being built, highest level, not yet unlocked, town hall,
    // other needs, full queue, resources.
    state.build_queue = {{{}, tower, 1}};
    state.resources.clear();
    EXPECT_EQ(why(), "Уже строится");
    // The farm fills the only place in the queue, but this is not named until all requirements are
    // met.
    state.build_queue = {{{}, "farm", 2}};
    state.buildings[tower] = 10;
    EXPECT_EQ(why(), "Максимальный уровень");
    EXPECT_EQ(missing(city, tower), "town_hall 11 ");
    state.buildings[tower] = 0;
    EXPECT_EQ(why(), "Откроется на кроне 3");
    EXPECT_EQ(missing(city, tower), "town_hall 3 ");
    state.buildings[tower] = 3;
    EXPECT_EQ(why(), "Сначала крона 4");
    EXPECT_EQ(missing(city, tower), "town_hall 4 wall 2 embassy 1 ");
    state.buildings["town_hall"] = 4;
    EXPECT_EQ(why(), "Нужно: " + data().building_name("wall", Race::elves) + " 2");
    state.buildings["wall"] = 2;
    EXPECT_EQ(why(), "Нужно: " + data().building_name("embassy", Race::elves) + " 1");
    state.buildings["embassy"] = 1;
    EXPECT_EQ(missing(city, tower), "");
    EXPECT_EQ(why(), "Очередь стройки занята");
    // A second place frees the queue, which leaves only the emptied stores in the way.
    state.queues_max = 2;
    EXPECT_EQ(why(), "Не хватает ресурсов");
    EXPECT_FALSE(rules::start_upgrade(state, tower));
    state.resources = {
        {Resource::food, 1e9}, {Resource::wood, 1e9}, {Resource::stone, 1e9}, {Resource::gold, 1e9}};
    EXPECT_EQ(why(), "");
    EXPECT_TRUE(rules::start_upgrade(state, tower));
}

TEST(Buildings, the_town_hall_leads) {
    City city;
    // Level 2 of the town hall now needs nothing, and it is not held to its own level as the farm
    // is.
    city.building("town_hall").levels.begin()[1].needs.clear();
    EXPECT_EQ(rules::upgrade_block(city.state, "farm"), "Сначала ратуша 2");
    EXPECT_EQ(rules::upgrade_block(city.state, "town_hall"), "");
}

TEST(Buildings, bonuses_shorten_the_work) {
    City city;
    city.building("archery").levels.begin()->time_s = 80;
    city.research("construction").per_level = 0.125;
    city.state.al_buffs[Bonus::build_speed] = 0.25;
    city.state.research["construction"] = 1;
    // The bonuses add up and are taken off the time: 80 * (1 - 0.125 - 0.25) = 50. These fractions
    // are exact in binary, so the result can be compared exactly.
    EXPECT_EQ(rules::build_time(city.state, "archery"), 50);
    city.state.al_buffs[Bonus::build_speed] = 2;
    // 2.125 would make the time negative; it stops at 0.
    EXPECT_EQ(rules::build_time(city.state, "archery"), 0);
}

TEST(Buildings, a_farm_rests_while_it_is_rebuilt) {
    City city;
    city.state.buildings["town_hall"] = 5;
    BuildingLevel& next = city.building("farm").levels.begin()[1];
    next.cost = {{Resource::food, 500}, {Resource::wood, 0}};
    next.time_s = 3600;
    city.wait(3600);
    ASSERT_TRUE(rules::start_upgrade(city.state, "farm"));
    EXPECT_EQ(city.news(), std::vector<std::string>{"[build]"});
    // An hour at 100 brings 100 food, which the upgrade collects before it takes its 500.
    EXPECT_DOUBLE_EQ(city.state.resources.get(Resource::food), 1e6 + 100 - 500) << "collected, then paid";
    city.play(3599);
    EXPECT_EQ(rules::stored(city.state, "farm"), 0);
    // This tick comes 5400 s after the start, 1800 s after the work was done. The farm has to
    // count from its completion, not from the tick: half an hour at 100 is 50.
    city.play(1801);
    EXPECT_EQ(city.news(), (std::vector<std::string>{"Готово: Ферма, 2 ур.", "[built]"}));
    EXPECT_EQ(city.state.buildings.get("farm"), 2);
    EXPECT_DOUBLE_EQ(rules::stored(city.state, "farm"), 50)
        << "it works again from the second of its completion";
}
