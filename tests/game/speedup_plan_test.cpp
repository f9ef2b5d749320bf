#include "game/city/speedup_plan.h"

#include <gtest/gtest.h>

TEST(SpeedupPlan, wastes_the_fewest_minutes_and_then_the_fewest_items) {
    struct Case {
        double seconds;
        std::array<int, 3> have, plan;  ///< of 60, 15 and 5 minutes
    };
    const Case cases[] = {{50 * 60, {2, 4, 10}, {0, 3, 1}}, {60 * 60, {1, 4, 0}, {1, 0, 0}},
                          {46 * 60, {1, 3, 0}, {1, 0, 0}},  {14 * 60, {0, 1, 3}, {0, 1, 0}},
                          {180 * 60, {1, 2, 0}, {1, 2, 0}}, {61, {0, 0, 3}, {0, 0, 1}}};
    for (const auto& [seconds, have, wanted] : cases) {
        const auto plan = rules::speedup_plan(
            seconds, {{Speedup::min_60, have[0]}, {Speedup::min_15, have[1]}, {Speedup::min_5, have[2]}});
        ASSERT_TRUE(plan) << seconds;
        for (std::size_t i = 0; i < SPEEDUPS.size(); ++i)
            EXPECT_EQ(plan->counts[SPEEDUPS[i]], wanted[i]) << seconds;
    }
    EXPECT_FALSE(rules::speedup_plan(60, {{Speedup::min_5, 0}}));
    EXPECT_FALSE(rules::speedup_plan(0, {{Speedup::min_5, 1}}));
}
