#include "screens/city/news.h"

#include <gtest/gtest.h>

#include "game/city/actions.h"
#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "tests/game/city.h"

namespace {

using Work = BuildingNews::Work;
using Bubble = BuildingNews::Bubble;
using Arrow = BuildingNews::Arrow;

TEST(city_news, production_asks_to_be_collected_once_it_is_worth_it) {
    City city;
    for (const auto& [capacity, hours, due] : {std::tuple{400, 0.2, false}, std::tuple{400, 0.4, true},
                                               std::tuple{2000, 0.9, false}, std::tuple{2000, 1.1, true}}) {
        SCOPED_TRACE(testing::Message() << capacity << ' ' << hours);
        for (BuildingLevel& level : city.building("farm").levels) level.capacity = capacity;
        city.state.collected_at["farm"] = city.state.now() - static_cast<std::int64_t>(hours * 3600);
        EXPECT_EQ(city::news_of(city.state, "farm").bubble, due ? Bubble::collect : Bubble::none);
    }
    city.state.buildings[rules::TOWN_HALL] = 5;
    ASSERT_TRUE(action::start_upgrade(city.state, "farm"));
    const BuildingNews farm = city::news_of(city.state, "farm");
    EXPECT_EQ(farm.work, Work::build);
    EXPECT_EQ(farm.bubble, Bubble::none);
    EXPECT_EQ(farm.arrow, Arrow::none);
}

TEST(city_news, an_open_plot_invites_even_who_cannot_pay) {
    City city;
    city.state.resources.clear();
    city.state.buildings["mine"] = 0;
    city.state.buildings[rules::TOWN_HALL] = city.building("mine").unlock_town_hall;
    EXPECT_EQ(city::news_of(city.state, "mine").arrow, Arrow::build);
    EXPECT_EQ(city::news_of(city.state, "farm").arrow, Arrow::none);
    city.state.buildings[rules::TOWN_HALL] = city.building("mine").unlock_town_hall - 1;
    EXPECT_EQ(city::news_of(city.state, "mine").arrow, Arrow::none);
}

TEST(city_news, wounded_call_for_the_hospital) {
    City city;
    city.state.buildings[rules::HOSPITAL] = 1;
    const int beds = rules::hospital_capacity(city.state);
    city.state.wounded = {{{TroopType::infantry, 1}, beds * 0.84}};
    EXPECT_EQ(city::news_of(city.state, rules::HOSPITAL).bubble, Bubble::wounded);
    EXPECT_FALSE(rules::hosp_full(city.state));
    city.state.heal_queue = {{0, 60}, {{{TroopType::archer, 1}, beds * 0.02}}};
    EXPECT_TRUE(rules::hosp_full(city.state)) << "who is being healed still lies there";
    EXPECT_EQ(city::news_of(city.state, rules::HOSPITAL).work, Work::heal);
    EXPECT_EQ(city::news_of(city.state, rules::HOSPITAL).bubble, Bubble::none);
}

TEST(city_news, only_the_most_urgent_marks_stay) {
    std::vector<BuildingNews> news;
    const auto add = [&news](BuildingId key, int level, double fill) {
        BuildingNews n{.key = key, .level = level, .time = {}};
        n.bubble = fill > 0 ? Bubble::collect : Bubble::none;
        n.fill = fill;
        n.arrow = Arrow::upgrade;
        news.push_back(n);
    };
    add("wall", 1, 0);
    add("town_hall", 3, 0);
    add("farm", 2, 0.2);
    add("sawmill", 2, 0.9);
    add("quarry", 1, 0.5);
    add("hospital", 2, INFINITY);

    const auto marked = [&](BuildingId guided, auto wanted) {
        std::vector<BuildingNews> left = news;
        city::keep_most_urgent(left, guided);
        std::string keys;
        for (const BuildingNews& n : left)
            if (wanted(n)) keys += std::string(n.key.text()) + ' ';
        return keys;
    };
    const auto arrow = [](const BuildingNews& n) { return n.arrow != Arrow::none; };
    EXPECT_EQ(marked({}, [](const auto& n) { return n.bubble != Bubble::none; }), "sawmill quarry hospital ");
    EXPECT_EQ(marked("farm", arrow), "farm ");
    EXPECT_EQ(marked({}, arrow), "town_hall ");
    std::erase_if(news, [](const BuildingNews& n) { return n.key == "town_hall"; });
    EXPECT_EQ(marked({}, arrow), "wall ");
}

TEST(city_news, the_city_burns_until_its_time) {
    City city;
    EXPECT_EQ(city::fire_left(city.state), 0);
    const std::int64_t now = city.state.now();
    city.state.wall_s = {.durability = 100, .at = now, .burns_until = now + 40, .hit_from = {}};
    city.wait(34);
    EXPECT_EQ(city::fire_left(city.state), 6);
    city.wait(7);
    EXPECT_EQ(city::fire_left(city.state), 0);
}

}  // namespace
