#include <atomic>
#include <csignal>
#include <cstdlib>

#include "base/clock.h"
#include "base/log.h"
#include "content/data.h"
#include "server/last_words.h"
#include "server/program.h"
#include "server/services/meetings.h"

// The kingdom's server. It takes its settings from the environment (server/settings.cpp) and is started where
// data/ is.

namespace {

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

int main() {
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
