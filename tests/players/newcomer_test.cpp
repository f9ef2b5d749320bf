#include "players/newcomer.h"

#include <gtest/gtest.h>

#include "content/data.h"
#include "game/city/buildings.h"

// The tables have to carry a newcomer through his first hour. `tools/play_weeks` shows how he goes on.

TEST(Newcomer, is_never_left_waiting) {
    constexpr double MINUTE = 60;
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
