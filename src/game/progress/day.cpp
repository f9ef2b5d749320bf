/*
 * Converts between times, day numbers and written dates, all in UTC, and words the moment of the
 * daily reset for the device's clock. Parsing eats the text from the front piece by piece, and one
 * check at the end decides whether all of it was a date.
 */
#include "game/progress/day.h"

#include <fmt/format.h>

#include <chrono>
#include <cmath>
#include <ctime>

#include "base/format.h"
#include "base/math.h"

namespace {

/// Takes a number of `length` digits from the beginning of a text; -1 when there is none.
int take_number(std::string_view& text, std::size_t length) {
    // On failure the text stays untouched; digits are removed only once all of them have been
    // read.
    if (text.size() < length) return -1;
    int number = 0;
    for (const char digit : text.substr(0, length)) {
        if (digit < '0' || digit > '9') return -1;
        number = 10 * number + (digit - '0');
    }
    text.remove_prefix(length);
    return number;
}

bool take_dash(std::string_view& text) {
    if (!text.starts_with('-')) return false;
    text.remove_prefix(1);
    return true;
}

}  // namespace

// Rounding down rather than towards zero keeps times before 1970 in their own day: -1 belongs to
// day -1, not 0.
Day Day::at(double time) { return {math::to_int(std::floor(time / static_cast<double>(DAY_S)))}; }

std::optional<Day> Day::parse(std::string_view date) {
    const int year = take_number(date, 4);
    const int month = take_dash(date) ? take_number(date, 2) : -1;
    const int day = take_dash(date) ? take_number(date, 2) : -1;
    // Text left over after the day is refused too. The result holds a value in any case: bad input
    // gives day 0, not an empty optional.
    if (year < 0 || month < 0 || day < 0 || !date.empty()) return Day{};
    const std::chrono::year_month_day whole{std::chrono::year(year),
                                            std::chrono::month(static_cast<unsigned>(month)),
                                            std::chrono::day(static_cast<unsigned>(day))};
    // Catches dates that are well written but don't exist, such as 2026-02-30.
    if (!whole.ok()) return Day{};
    return Day{static_cast<std::int32_t>(std::chrono::sys_days(whole).time_since_epoch().count())};
}

std::string Day::text() const {
    // Day 0 stands for never, so 1970-01-01 itself can't be written as a date.
    if (number == 0) return "";
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(number))};
    return fmt::format("{:04}-{:02}-{:02}", static_cast<int>(date.year()),
                       static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
}

int day_left(double time) {
    // Exactly at midnight this is a full 86400, not 0.
    return static_cast<int>(DAY_S - math::mod(static_cast<std::int64_t>(time), DAY_S));
}

std::string reset_text() {
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    localtime_r(&now, &local);
    if (local.tm_gmtoff == 0) return "00:00 UTC";
    // Midnight UTC falls at the zone's offset on the local clock: 19800 seconds are 330 minutes,
    // shown as 05:30.
    const int minutes = static_cast<int>(math::mod(std::int64_t{local.tm_gmtoff}, DAY_S) / 60);
    return text::filled("00:00 UTC (у вас %02d:%02d)", minutes / 60, minutes % 60);
}
