/*
 * Turns the text forms of guard settings into values. Moments of the week become minutes since
 * Monday and can be written back as text, and holy site bonuses are spread over the races.
 * Malformed times yield an empty optional.
 */
#include "content/guards.h"

#include <fmt/format.h>

#include <charconv>

namespace {

constexpr int DAY = 24 * 60;
constexpr std::array DAYS{"mon", "tue", "wed", "thu", "fri", "sat", "sun"};

/// A whole number from 0 up to, but without, a limit.
std::optional<int> number_below(std::string_view text, int limit) {
    int value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // from_chars stops quietly at the first foreign character, so the end is compared too: "19h"
    // is refused, as is an empty string.
    if (error != std::errc{} || end != text.data() + text.size() || value < 0 || value >= limit) return {};
    return value;
}

}  // namespace

std::optional<WeekTime> WeekTime::parse(std::string_view text) {
    const std::size_t blank = text.find(' ');
    const auto day = std::ranges::find(DAYS, text.substr(0, blank));
    if (day == DAYS.end()) return std::nullopt;
    const int midnight = static_cast<int>(day - DAYS.begin()) * DAY;
    if (blank == text.npos) return WeekTime{midnight};
    const std::string_view time = text.substr(blank + 1);
    const std::size_t colon = time.find(':');
    const auto hours = number_below(time.substr(0, colon), 24);
    // Minutes may be left out: "sat 19" and "sat 19:00" both give 5 * 1440 + 1140 = 8340.
    const auto minutes = colon == time.npos ? 0 : number_below(time.substr(colon + 1), 60);
    if (!hours || !minutes) return std::nullopt;
    return WeekTime{midnight + *hours * 60 + *minutes};
}

// Needs a minute from 0 to 10079; beyond that the index leaves DAYS.
std::string WeekTime::text() const {
    return fmt::format("{} {:02}:{:02}", DAYS[static_cast<std::size_t>(minute / DAY)], minute % DAY / 60,
                       minute % 60);
}

bool HolyBonus::read_json(json::Reader& in) {
    of = {};
    Bonuses common;
    const bool good = in.object([&](std::string_view key) {
        if (const auto race = kind_named<Race>(key)) return json::read(in, of[*race]);
        Bonus bonus{};
        return json::from_text(in, key, bonus) && json::read(in, common[bonus]);
    });
    // Runs after the whole object is read, so a common bonus replaces a race's own value wherever
    // it stood in the file.
    for (const Race race : RACE_KEYS)
        for (const auto& [bonus, share] : common) of[race][bonus] = share;
    return good;
}
