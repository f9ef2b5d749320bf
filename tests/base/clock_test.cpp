/*
 * Checks how GameClock follows a server's time, freezes and is held, partly on a device time that
 * the test moves by hand.
 */
#include "base/clock.h"

#include <gtest/gtest.h>

#include "tests/base/own_time.h"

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

TEST(GameClock, shows_one_moment_while_it_is_held) {
    const OwnTime time(100);
    GameClock clock;
    clock.hold();
    time.pass(1);
    EXPECT_EQ(clock.now(), 100);
    clock.follow(50);
    EXPECT_EQ(clock.now(), 50);
    time.pass(1);
    EXPECT_EQ(clock.now(), 50);
    // The server's 50 arrived when the device showed 101. It now shows 102, so one second is
    // added, not the two since hold.
    clock.go_on();
    EXPECT_EQ(clock.now(), 51) << "what it missed before it was set would count twice";
}
