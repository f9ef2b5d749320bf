#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

inline constexpr std::int64_t DAY_S = 86400;

/// A day, from one 00:00 UTC to the next. What renews daily keeps the day of its last use, and is there again
/// once that day lies before today. Stored as the date, "2026-12-31", and "" for never.
struct Day {
    std::int32_t number = 0;  ///< whole days since 1970

    static Day at(double time);
    /// What is no date reads as never, so that it keeps nothing from its player.
    static std::optional<Day> parse(std::string_view date);
    std::string text() const;

    friend constexpr auto operator<=>(Day, Day) = default;
};

/// Seconds until the next day begins.
int day_left(double time);

/// "00:00 UTC (у вас 03:00)", by the device's own clock.
std::string reset_text();
