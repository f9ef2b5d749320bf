#include <fmt/core.h>

#include <exception>

#include "arguments.h"
#include "content/data.h"
#include "life/kingdom_life.h"

// Plays a kingdom with simulated players, prints its diary, and at the end a digest of how it stands. Ends
// with 1 when something did not hold that has to.

int main(int count, char** arguments) try {
    const LifeRules rules{.seed = number(count, arguments, 1, -1),
                          .players = number(count, arguments, 2, -1),
                          .days = number(count, arguments, 3, -1),
                          .crashes = number(count, arguments, 4, 0)};
    if (rules.seed < 0 || rules.players < 2 || rules.days < 1 || rules.crashes < 0) {
        fmt::print("play_kingdom SEED PLAYERS DAYS [CRASHES]\n");
        return 2;
    }
    use_data(Data::load("data"));
    KingdomLife life(rules, [](const std::string& line) { fmt::print("{}\n", line); });
    fmt::print("{}\n", life.play());
    return life.breaches.empty() ? 0 : 1;
} catch (const std::exception& error) {
    fmt::print(stderr, "play_kingdom: {}\n", error.what());
    return 1;
}
