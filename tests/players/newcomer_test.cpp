#include "players/newcomer.h"

#include <gtest/gtest.h>

#include "content/data.h"
#include "game/city/buildings.h"

// The tables have to carry a newcomer through his first hour, and lead him on at a steady pace afterwards.
// `tools/play_weeks` shows more of how he goes on.

constexpr double MINUTE = 60;

TEST(Newcomer, is_never_left_waiting) {
    use_data(Data::load("data"));
    for (const Race race : RACE_KEYS) {
        SCOPED_TRACE(name_of(race));
        Newcomer player(race, 4711);
        player.visit(20 * MINUTE);
        EXPECT_LE(player.longest_idle, 3 * MINUTE);
        EXPECT_GE(rules::building_level(player.state(), rules::TOWN_HALL), 3);
        player.visit(10 * MINUTE);
        EXPECT_EQ(player.state().queues_max, 2);
        EXPECT_GE(rules::building_level(player.state(), rules::TOWN_HALL), 4);
    }
}

/// One people speaks for all: they differ by hours.
TEST(Newcomer, reaches_each_town_hall_in_its_time) {
    struct Span {
        const char* milestone;
        double from, to;  ///< days
    };
    constexpr Span SPANS[] = {{"town hall 5", 0.01, 0.25},
                              {"town hall 6", 0.4, 1.25},
                              {"town hall 7", 2, 3.5},
                              {"town hall 8", 5, 8},
                              {"town hall 9", 11.5, 15}};
    use_data(Data::load("data"));
    Newcomer player(Race::humans, 4711);
    player.live(15, 6);
    for (const auto& [milestone, from, to] : SPANS) {
        SCOPED_TRACE(milestone);
        const auto age = player.age_of(milestone);
        ASSERT_TRUE(age);
        const double days = static_cast<double>(*age) / DAY_S;
        EXPECT_GE(days, from);
        EXPECT_LE(days, to);
    }
    EXPECT_GT(2 * player.rewarded, player.visits);
}

/// Nobody is robbed again and again because raids come whenever his armies are out.
TEST(Newcomer, can_play_once_a_day_at_the_same_hour) {
    use_data(Data::load("data"));
    Newcomer player(Race::humans, 4711);
    player.live(60, 1);
    EXPECT_GE(player.raids_held, 50);
    EXPECT_LE(player.raids_lost, 5);
    EXPECT_TRUE(player.age_of("town hall 10"));
}
