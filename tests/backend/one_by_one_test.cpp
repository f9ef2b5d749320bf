#include "backend/one_by_one.h"

#include <gtest/gtest.h>

#include <vector>

#include "tests/wire/running.h"

TEST(OneByOne, whoever_had_no_turn_for_longest_is_the_next) {
    Wire wire;
    OneByOne line(wire, 1);
    std::string order;
    const auto work = [&](std::string who) -> Task<> {
        auto waiting = line.begin(who);
        const OneByOne::Turn turn = co_await std::move(waiting);
        order += who;
        co_await wire.turn();
    };
    std::vector<Task<>> all;
    for (const char* const who : {"a", "a", "a", "b", "b", "c"}) all.push_back(work(who));
    for (Task<>& each : all) run(wire, std::move(each));
    EXPECT_EQ(order, "abcaba");
    run(wire, work("a"));
    EXPECT_EQ(order, "abcabaa");
}
