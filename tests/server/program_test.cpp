/*
 * Checks what the server says when it ends: once by an order to stop that comes before the kingdom
 * is loaded, once by a deadly signal.
 */
#include "server/program.h"

#include <gtest/gtest.h>

#include <csignal>

#include "base/log.h"
#include "server/last_words.h"
#include "tests/kingdom/tables.h"

// Whoever starts the server learns why it has ended.

TEST(Server, tells_who_stopped_it_before_it_stood) {
    ServerSettings settings;
    settings.storage.url = "http://127.0.0.1:1";
    settings.gate.port = settings.gate.status_port = 0;
    std::string said;
    // The sink writes into a local string, so it is taken off again before that string goes away.
    logs::set_sink([&said](logs::Level, std::string_view line) { said += line; });
    const int status = run_server(
        settings, [] { return std::string("SIGTERM"); }, [](Realm&) {});
    logs::set_sink({});
    EXPECT_EQ(status, 0);
    EXPECT_NE(said.find("остановка (SIGTERM) — королевство ещё не загружено"), std::string::npos) << said;
}

TEST(ServerDeathTest, names_the_signal_that_killed_it) {
    const auto fall = [] {
        tell_last_words();
        std::raise(SIGSEGV);
    };
    // The body dies in a child process, and the text is looked for in its error output.
    EXPECT_EXIT(fall(), testing::KilledBySignal(SIGSEGV), "конец от сигнала SIGSEGV");
}
