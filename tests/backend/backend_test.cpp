#include "backend/backend.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>

#include "stand.h"

TEST(Backend, refuses_nonsense_and_goes_on) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const std::string bodies[] = {"",
                                  "nonsense",
                                  "\xFF\xFE",
                                  std::string(1000, '['),
                                  "[]",
                                  "{}",
                                  R"({"email":1,"password":2})",
                                  R"("\"{}\"")",
                                  std::string(60'000, ' ')};
    for (const char* const path :
         {"/v2/account/authenticate/email?create=true&username=hero", "/v2/account/session/refresh",
          "/v2/rpc/acc_password", "/v2/rpc/alliance_create", "/v2/group/%00/join", "/v2/group/../leave",
          "/v2/nowhere"})
        for (const std::string& body : bodies) {
            const int status = stand.ask("POST", path, body, player.token).status;
            EXPECT_TRUE(status >= 400 && status < 500) << path << " " << body.substr(0, 50) << " " << status;
        }
    EXPECT_EQ(stand.ask("POST", "/v2/rpc/ks_save?http_key=guessed", std::string(100'000, ' ')).status, 413);
    EXPECT_EQ(stand.ask("GET", "/v2/group", "", player.token).status, 200);
}

TEST(Backend, asks_clients_for_the_server_key) {
    Stand stand;
    const auto status = [&](HttpCall call, const std::string& shown) {
        call.headers = {{"Authorization", shown}};
        return run(stand.wire, http::send(stand.wire, std::move(call))).status;
    };
    const HttpCall sign_up = stand.sign_in("hero", "password", true);
    for (const std::string& wrong : {std::string(), "Basic " + base64::encode("another:"),
                                     "Basic " + base64::encode("a key"), std::string("Bearer a key")})
        EXPECT_EQ(status(sign_up, wrong), 401) << wrong;
    const Stand::Player player = stand.sign_up("hero");
    const HttpCall refresh =
        stand.call("POST", "/v2/account/session/refresh", R"({"token":")" + player.refresh_token + R"("})");
    EXPECT_EQ(status(refresh, "Bearer " + player.token), 401);
    EXPECT_EQ(status(refresh, Stand::SERVER_KEY), 200);
}

/// Nothing can be written while it lives.
struct FullDisk {
    rlimit before{};
    FullDisk() {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before);
        const rlimit nothing{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &nothing);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }
};

TEST(Backend, goes_on_after_a_full_disk) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    WebSocket chat(stand.wire,
                   "ws://127.0.0.1:" + std::to_string(stand.backend.port()) + "/ws?token=" + player.token);
    const auto answer_to = [&](const std::string& text) {
        std::optional<std::string> answer;
        run_until(stand.wire, [&] { return chat.state() == WebSocket::State::open; });
        chat.send(text);
        run_until(stand.wire, [&] { return (answer = chat.take()).has_value(); });
        return answer.value_or("");
    };
    const std::string line = R"({"channel_message_send":{"channel_id":"1.world","content":"{}"}})";
    const std::string saved = R"({"items":[{"uid":"a","state":1}]})";
    int status = 0;
    std::string said;
    {
        const FullDisk full;
        status = stand.rpc("ks_save", saved).status;
        said = answer_to(line);
    }
    EXPECT_EQ(status, 500);
    EXPECT_NE(said.find("error"), std::string::npos) << said;
    EXPECT_NE(answer_to(line).find("channel_message_ack"), std::string::npos);
    EXPECT_EQ(stand.rpc("ks_save", saved).body, R"({"ok":true,"n":1})");
}

TEST(Backend, keeps_its_data_to_itself) {
    Stand stand;
    Wire wire;
    EXPECT_ANY_THROW(Backend(wire, {.folder = stand.folder.path})) << "another has the database";
    EXPECT_ANY_THROW(Backend(wire, {.folder = "/nowhere"}));
}
