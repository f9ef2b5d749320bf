#include "game/progress/day.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "game/progress/daily.h"

TEST(Day, begins_at_midnight_utc) {
    constexpr double MIDNIGHT = 1'798'761'600;  // 2027-01-01
    EXPECT_EQ(Day::at(MIDNIGHT - 0.5).text(), "2026-12-31");
    EXPECT_EQ(Day::at(MIDNIGHT).text(), "2027-01-01");
    EXPECT_EQ(day_left(MIDNIGHT - 0.5), 1);
    EXPECT_EQ(day_left(MIDNIGHT), 86400);
    EXPECT_EQ(Day::parse("2027-01-01"), Day::at(MIDNIGHT));
    for (const char* nonsense : {"", "2027-1-1", "2027-02-30", "2027-01-01T", "yesterday"})
        EXPECT_EQ(Day::parse(nonsense), Day{}) << nonsense;
}

TEST(Day, midnight_is_told_by_the_devices_own_clock) {
    const char* const old = std::getenv("TZ");
    const std::string before = old ? old : "";
    for (const auto& [zone, text] : {std::pair{"UTC0", "00:00 UTC"},
                                     {"AAA-3", "00:00 UTC (у вас 03:00)"},
                                     {"BBB5", "00:00 UTC (у вас 19:00)"},
                                     {"CCC-5:30", "00:00 UTC (у вас 05:30)"}}) {
        setenv("TZ", zone, 1);
        tzset();
        EXPECT_EQ(reset_text(), text);
    }
    old ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST(Day, older_records_are_repaired) {
    const Day today = *Day::parse("2027-01-05");
    DailyState daily;
    ASSERT_EQ(json::parse(R"({"streak": 3, "last": "2027-01-06", "rookie": [0.0, 1, "x", 1.0],
                              "act": {"day": "2027-01-06", "got": [2, 2]}, "exp": {"bought_day": "2027-01-03"}})",
                          daily),
              std::nullopt);
    daily.repair(today);
    EXPECT_EQ(
        json::text(daily),
        R"({"streak":3,"last":"2027-01-05","tz":"utc","act":{"day":"2027-01-05","base":{},"got":[2]},)"
        R"("summon":{"free_s":1,"g_epic":0},"exp":{"stars":{},"day":"","tries":0,"bought_day":"2027-01-03"},"rookie":[0,1]})");
    daily.last.number = today.number + 1;
    daily.repair(today);
    EXPECT_GT(daily.last, today) << "once only";
}
