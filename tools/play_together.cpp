#include <fmt/core.h>

#include <exception>
#include <filesystem>

#include "arguments.h"
#include "content/data.h"
#include "witness/shared_kingdom.h"

// Plays a kingdom whose simulated players sit at clients of their own, and prints what both told differently.
// Ends with 1 when something of it may not be.

int main(int count, char** arguments) try {
    SharedRules rules{.seed = number(count, arguments, 1, -1),
                      .players = number(count, arguments, 2, -1),
                      .hours = static_cast<double>(number(count, arguments, 3, -1)),
                      .restarts = number(count, arguments, 4, 1)};
    if (rules.seed < 0 || rules.players < 1 || rules.hours < 1 || rules.restarts < 0) {
        fmt::print("play_together SEED PLAYERS HOURS [RESTARTS]\n");
        return 2;
    }
    use_data(Data::load("data"));
    std::string folder = std::filesystem::temp_directory_path() / "together_XXXXXX";
    rules.folder = mkdtemp(folder.data());
    int faults = 0;
    {
        SharedKingdom kingdom(rules);
        kingdom.play();
        for (const auto& [order, count] : kingdom.orders()) {
            fmt::print("{}: accepted {}, taken back {}, refused {}\n", order, count.accepted,
                       count.taken_back, count.refused);
            for (const auto& [why, times] : count.reasons) fmt::print("    {} × {}\n", times, why);
        }
        fmt::print("\n{}\n{}\n", kingdom.findings.text(), kingdom.digest());
        faults = kingdom.findings.faults();
    }
    std::filesystem::remove_all(rules.folder);
    return faults > 0 ? 1 : 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "play_together: {}\n", error.what());
    return 1;
}
