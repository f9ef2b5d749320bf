#include <fmt/core.h>

#include "arguments.h"
#include "content/data.h"
#include "game/city/resources.h"
#include "players/newcomer.h"

// Plays newcomers of each people for some days, and prints how fast the game goes.

namespace {

/// How newcomers play.
struct Way {
    const char* name;
    int visits_a_day;
    double later = 0;  ///< hours, see `Newcomer::live`
    std::vector<std::string_view> unwanted = {};
};
const Way WAYS[] = {
    {"six visits a day", 6},
    {"three", 3},
    {"six, without path and expeditions", 6, 0, {"newcomer's path", "expeditions"}},
    {"one, at the hour of the first", 1},
    {"one, 4 hours later", 1, 4},
    {"one, 8 hours later", 1, 8},
    {"one, 12 hours later", 1, 12},
    {"one, 16 hours later", 1, 16},
    {"one, 20 hours later", 1, 20},
};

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
    fmt::print("{:>6} of {}\n", player.raids_lost, player.raids_lost + player.raids_held);
}

/// Tasks for which their chapters had to wait when all others were done.
void print_holding_tasks(const Newcomer& player) {
    const Newcomer::Milestone* last = nullptr;
    std::int64_t before = 0;
    for (const Newcomer::Milestone& milestone : player.milestones) {
        if (milestone.what.starts_with("task ")) {
            before = last ? last->age : milestone.age;
            last = &milestone;
        } else if (milestone.what.starts_with("chapter ") && last) {
            if (const std::int64_t alone = last->age - before; alone > DAY_S)
                fmt::print("  {} held its chapter alone for {:.1f} days\n", last->what,
                           static_cast<double>(alone) / DAY_S);
            last = nullptr;
        }
    }
}

void print_details(const Newcomer& player) {
    fmt::print(
        "\n  {} of {} visits in the first week brought a reward. In the first 20 minutes he once had "
        "nothing to do for {:.0f} s\n",
        player.rewarded, player.visits, player.longest_idle);
    print_holding_tasks(player);
    fmt::print("\n");
    for (const auto& [what, age] : player.milestones) fmt::print("  {:<20}{:>10}\n", what, when(age));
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

/// `visits`: 0 for all ways to play. The first is told in detail.
void play(Race race, int days, int visits, int seed) {
    fmt::print("\n{:<36}", name_of(race));
    for (int level = 4; level <= 10; ++level) fmt::print("{:>10}", fmt::format("hall {}", level));
    fmt::print("  raids lost\n");
    std::unique_ptr<Newcomer> first;
    for (const Way& way : WAYS) {
        if (visits != 0 && visits != way.visits_a_day) continue;
        auto player = std::make_unique<Newcomer>(race, seed, way.unwanted);
        player->live(days, way.visits_a_day, way.later);
        print_pace(*player, way.name);
        if (!first) first = std::move(player);
    }
    if (first) print_details(*first);
}

}  // namespace

int main(int count, char** words) try {
    const int days = number(count, words, 1, 0), visits = number(count, words, 3, 0),
              seed = number(count, words, 4, 4711);
    const auto people = count > 2 ? kind_named<Race>(words[2]) : std::nullopt;
    const bool is_known =
        visits == 0 || std::ranges::any_of(WAYS, [&](const Way& way) { return way.visits_a_day == visits; });
    if (days < 1 || !is_known || seed < 0 || count > 5 || (count > 2 && !people)) {
        fmt::print(stderr, "usage: play_weeks DAYS [PEOPLE [VISITS A DAY, 1, 3 or 6 [SEED]]]\n");
        return 2;
    }
    use_data(Data::load("data"));
    for (const Race race : RACE_KEYS)
        if (!people || race == *people) play(race, days, visits, seed);
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "play_weeks: {}\n", error.what());
    return 1;
}
