#include "server/settings.h"

#include <gtest/gtest.h>

#include <map>

#include "base/log.h"

namespace {

ServerSettings settings_of(const std::map<std::string, std::string>& variables) {
    return ServerSettings::read(
        [&](const char* name) {
            const auto found = variables.find(name);
            return found == variables.end() ? nullptr : found->second.c_str();
        },
        1000.5);
}

}  // namespace

TEST(ServerSettings, of_a_test_stand_hold_only_there) {
    const std::map<std::string, std::string> variables = {
        {"DALVORN_PORT", "8000"},         {"DALVORN_SAVE_EVERY", "2"},
        {"DALVORN_SAVE_BATCH", "500"},    {"DALVORN_RPC_TIMEOUT_MS", "10"},
        {"DALVORN_NOW", "5000"},          {"DALVORN_MAPV", "x"},
        {"NAKAMA_URL", "http://there:1"}, {"DALVORN_CLIENT_URL", "https://game.example/new"},
    };
    const ServerSettings usual = settings_of(variables);
    EXPECT_EQ(usual.gate.port, 8000);
    EXPECT_EQ(usual.gate.status_port, 8001);
    EXPECT_EQ(usual.storage.url, "http://there:1");
    EXPECT_EQ(usual.gate.entrance.download_url, "https://game.example/new");
    EXPECT_EQ(usual.save_every, 30);
    EXPECT_EQ(usual.kingdom.batch, RECORD_LIMIT);
    EXPECT_EQ(usual.storage.timeout, 20);
    EXPECT_EQ(usual.time_offset, 0);

    auto of_stand = variables;
    of_stand["DALVORN_TEST"] = "1";
    const ServerSettings stand = settings_of(of_stand);
    EXPECT_EQ(stand.save_every, 5);
    EXPECT_EQ(stand.kingdom.batch, 10'000U);
    EXPECT_EQ(stand.storage.timeout, 1);
    EXPECT_EQ(stand.time_offset, 4000);
    EXPECT_EQ(stand.kingdom.map_v, 0);
}

TEST(ServerSettings, tell_why_nobody_can_enter) {
    std::string said;
    logs::set_sink([&said](logs::Level, std::string_view line) { said += line; });
    settings_of({{"SESSION_KEY", "a key"}});
    EXPECT_EQ(said, "");
    settings_of({});
    logs::set_sink({});
    EXPECT_NE(said.find("SESSION_KEY"), std::string::npos) << said;
}

TEST(ServerSettings, refuse_a_port_that_cannot_be) {
    EXPECT_THROW(settings_of({{"DALVORN_PORT", "99999"}}), Keeper::Refused);
}
