#include <fmt/core.h>

#include <atomic>
#include <csignal>
#include <cstdlib>

#include "base/clock.h"
#include "base/log.h"
#include "content/data.h"
#include "server/last_words.h"
#include "server/program.h"
#include "server/services/meetings.h"

namespace {

constexpr const char* HELP = R"(dalvorn

The kingdom's server. The environment tells it where everything is: docs/nakama.md names what it reads. Start it
where data/ is.
)";

std::atomic<int> signal_came = 0;

std::string told_to_stop() {
    switch (signal_came) {
        case 0:
            return "";
        case SIGTERM:
            return "SIGTERM";
        case SIGINT:
            return "SIGINT";
        default:
            return "SIGHUP";
    }
}

}  // namespace

int main(int count, char**) {
    if (count > 1) {
        fmt::print(stderr, "{}", HELP);
        return 2;
    }
    tell_last_words();
    for (const int signal : {SIGTERM, SIGINT, SIGHUP})
        std::signal(signal, [](int number) { signal_came = number; });
    try {
        use_data(Data::load("data"));
        const ServerSettings settings = ServerSettings::read(&std::getenv, clocks::device());
        return run_server(settings, told_to_stop, let_players_meet);
    } catch (const std::exception& error) {
        logs::error("{}", error.what());
        return 1;
    }
}
