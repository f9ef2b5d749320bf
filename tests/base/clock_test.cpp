#include "base/clock.h"

#include <gtest/gtest.h>

TEST(GameClock, follows_the_server_and_stands_still_when_frozen) {
    constexpr double SERVER = 2e9;
    GameClock clock;
    EXPECT_NEAR(clock.now(), clocks::device(), 1);
    clock.follow(SERVER);
    EXPECT_NEAR(clock.now(), SERVER, 1);
    EXPECT_GE(clock.now(), SERVER);

    clock.freeze(5);
    EXPECT_EQ(clock.now(), 5);
    clock.thaw();
    EXPECT_NEAR(clock.now(), SERVER, 1);
}
