#include <fmt/core.h>

#include <charconv>

#include "content/data.h"
#include "game/city/resources.h"
#include "players/newcomer.h"

// Plays newcomers of each people for some days, and prints how fast the game goes.

namespace {

constexpr std::int64_t SEED = 4711;

/// "25 min", "6.5 h" or "day 3".
std::string when(std::int64_t age) {
    if (age < 2 * 3600) return fmt::format("{} min", age / 60);
    if (age < 2 * DAY_S) return fmt::format("{:.1f} h", static_cast<double>(age) / 3600);
    return fmt::format("day {:.1f}", 1 + static_cast<double>(age) / DAY_S);
}

void print_pace(const Newcomer& player, std::string_view how) {
    fmt::print("  {:<34}", how);
    for (int level = 4; level <= 10; ++level) {
        const auto age = player.age_of(fmt::format("town hall {}", level));
        fmt::print("{:>10}", age ? when(*age) : "-");
    }
    fmt::print("\n");
}

void print_details(const Newcomer& player) {
    fmt::print(
        "\n  {} of {} visits in the first week brought a reward. In the first 20 minutes he once had "
        "nothing to do for {:.0f} s\n\n",
        player.rewarded, player.visits, player.longest_idle);
    for (const auto& [what, age] : player.milestones) fmt::print("  {:<16}{:>10}\n", what, when(age));
    fmt::print("\n  {:<20}", "paid by");
    for (const Resource res : RES_KEYS) fmt::print("{:>10}", name_of(res));
    fmt::print("{:>10}\n", "speedups");
    for (const auto& [source, paid] : player.paid) {
        fmt::print("  {:<20}", source.text());
        for (const Resource res : RES_KEYS) fmt::print("{:>10.0f}", paid.get(res));
        fmt::print("{:>6} min\n", player.speedup_minutes.get(source));
    }
    fmt::print("\n  lies idle, in days of the city's output:");
    for (std::size_t i = 0; i < rules::PROD.size(); ++i) {
        const double a_day = 24 * rules::prod_rate(player.state(), rules::PROD.at(i));
        const double stock = player.state().resources.get(RES_KEYS.at(i));
        fmt::print(" {} {:.0f} ({:.1f})", name_of(RES_KEYS.at(i)), stock, a_day > 0 ? stock / a_day : 0);
    }
    fmt::print("\n");
}

void play(Race race, int days) {
    fmt::print("\n{:<36}", name_of(race));
    for (int level = 4; level <= 10; ++level) fmt::print("{:>10}", fmt::format("hall {}", level));
    fmt::print("\n");
    const std::vector<std::string_view> later{"newcomer's path", "expeditions"};
    Newcomer often(race, SEED), seldom(race, SEED), without(race, SEED, later);
    often.live(days, 6);
    print_pace(often, "six visits a day");
    seldom.live(days, 3);
    print_pace(seldom, "three");
    without.live(days, 6);
    print_pace(without, "six, without path and expeditions");
    print_details(often);
}

}  // namespace

int main(int count, char** words) try {
    int days = 0;
    const std::string_view word = count == 2 ? words[1] : "";
    std::from_chars(word.data(), word.data() + word.size(), days);
    if (days < 1) {
        fmt::print(stderr, "usage: play_weeks DAYS\n");
        return 2;
    }
    use_data(Data::load("data"));
    for (const Race race : RACE_KEYS) play(race, days);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "play_weeks: {}\n", error.what());
    return 1;
}
