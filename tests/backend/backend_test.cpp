#include "backend/backend.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <list>

#include "base/files.h"
#include "stand.h"
#include "tests/wire/raw_peer.h"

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
    const std::string long_body(10'000, ' ');
    EXPECT_EQ(stand.ask("POST", "/v2/rpc/ks_save?http_key=guessed", long_body).status, 413);
    EXPECT_EQ(stand.ask("PUT", "/v2/account", R"({"display_name":"x"})" + long_body, player.token).status,
              413);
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
    EXPECT_EQ(status, 503);
    EXPECT_NE(said.find("error"), std::string::npos) << said;
    EXPECT_NE(answer_to(line).find("channel_message_ack"), std::string::npos);
    EXPECT_EQ(stand.rpc("ks_save", saved).body, R"({"ok":true,"n":1})");
}

TEST(Backend, shows_the_painted_ground_and_nothing_else) {
    Stand stand;
    const std::string paint = stand.folder.path + "/paint/0a9f";
    files::make_folders(paint);
    for (const char* const name : {"/manifest.json", "/t_1_2.ctex", "/secret"})
        files::replace(paint + name, name);
    std::filesystem::create_symlink("../../keys.env", paint + "/t_3_3.ctex");
    std::filesystem::create_directory_symlink("0a9f", stand.folder.path + "/paint/0b");
    const auto get = [&](const std::string& path) {
        return run(stand.wire,
                   http::send(stand.wire,
                              {.url = "http://127.0.0.1:" + std::to_string(stand.backend.port()) + path}));
    };
    EXPECT_EQ(get("/paint/0a9f/manifest.json").body, "/manifest.json");
    EXPECT_EQ(get("/paint/0a9f/t_1_2.ctex").body, "/t_1_2.ctex");
    for (const char* const path :
         {"/paint/0a9f/t_9_9.ctex", "/paint/0a9f/t_3_3.ctex", "/paint/0b/t_1_2.ctex", "/paint/0a9f/secret",
          "/paint/0a9f/", "/paint/0a9f", "/paint/", "/paint/../keys.env", "/paint/0a9f/../../keys.env",
          "/paint/0a9f/%2e%2e/%2e%2e/keys.env", "/paint//manifest.json", "/keys.env",
          "/paint/0a9f//etc/passwd"})
        EXPECT_EQ(get(path).status, 404) << path;
}

TEST(Backend, tells_the_kingdom_where_the_painted_ground_is) {
    const TemporaryFolder folder;
    const std::string path = folder.path + "/keys.env", keys = "HTTP_KEY=a\nOTHER=b\nSESSION_KEY=c\n",
                      name = "DALVORN_PAINT_URL=", own = name + "https://example.org/land\n";
    const auto after_start = [&](const std::string& before, const std::string& address) {
        files::replace(path, before);
        const Keys read = Keys::of_folder(folder.path, address);
        EXPECT_EQ(read.http + read.session, "ac");
        return files::read(path);
    };
    const std::string told = after_start(keys, "https://a/paint");
    EXPECT_TRUE(told.ends_with("\n" + name + "https://a/paint\n" + keys)) << told;
    EXPECT_EQ(after_start(told, "https://a/paint"), told);
    EXPECT_EQ(after_start(keys + name + "http://127.0.0.1:7350/paint\n", "https://a/paint"), told)
        << "as older versions left it";

    const std::string moved = after_start(told, "https://b/paint");
    EXPECT_TRUE(moved.ends_with("\n" + name + "https://b/paint\n" + keys)) << moved;
    EXPECT_EQ(after_start(told + own, "https://b/paint"), moved + own) << "what its owner wrote comes last";
    EXPECT_EQ(after_start(keys + own, "https://b/paint"), moved + own);
}

TEST(Backend, lets_neither_the_kingdom_nor_other_players_wait_for_all_that_one_asks) {
    constexpr int CROWD = 400;
    Stand stand;
    const std::string token = stand.sign_up("hero").token, another = stand.sign_up("another").token;
    const std::string as_another = "GET /v2/group HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer " + another,
                      as_kingdom =
                          "POST /v2/rpc/ks_save?unwrap&http_key=" + stand.keys.http + " HTTP/1.1\r\nHost: x";
    for (const auto& [head, body, answer] :
         {std::tuple(as_kingdom, R"({"items":[{"uid":"a","state":1}]})", R"({"ok":true,"n":1})"),
          std::tuple(as_another, "", R"({"groups":[]})")}) {
        RawPeer other(stand.backend.port());
        const auto ask = [](RawPeer& peer, const std::string& head, const std::string& body) {
            peer.send(head + "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body);
        };
        std::list<RawPeer> crowd;
        for (int i = 0; i < CROWD; ++i)
            ask(crowd.emplace_back(stand.backend.port()),
                "PUT /v2/account HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer " + token,
                R"({"display_name":")" + std::to_string(i) + R"("})");
        const auto answered = [&] {
            return std::ranges::count_if(crowd, [](RawPeer& peer) {
                peer.listen();
                return peer.received.starts_with("HTTP/1.1 200");
            });
        };
        run_until(stand.wire, [&] { return answered() > 0; });
        ask(other, head, body);
        run_until(stand.wire, [&] { return other.listen() && !other.received.empty(); });
        EXPECT_TRUE(other.received.ends_with(answer)) << other.received;
        EXPECT_LT(answered(), CROWD / 2) << head;
        run_until(stand.wire, [&] { return answered() == CROWD; });
    }
}

TEST(Backend, keeps_its_data_to_itself) {
    Stand stand;
    Wire wire;
    EXPECT_ANY_THROW(Backend(wire, {.folder = stand.folder.path})) << "another has the database";
    EXPECT_ANY_THROW(Backend(wire, {.folder = "/nowhere"}));
}
