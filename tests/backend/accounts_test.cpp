#include <gtest/gtest.h>
#include <sys/stat.h>

#include <algorithm>
#include <map>
#include <vector>

#include "backend/refusal.h"
#include "base/clock.h"
#include "base/log.h"
#include "base/text.h"
#include "stand.h"
#include "tests/base/own_time.h"
#include "wire/session_token.h"

TEST(Accounts, sign_up_and_sign_in_answer_as_clients_expect) {
    Stand stand;
    const struct {
        const char *login, *password;
        bool create;
        int status;
        const char* says;
    } cases[] = {
        {"hero_1", "password", false, 404, ""}, {"hero_1", "password", true, 200, "created"},
        {"hero_1", "password", true, 409, ""},  {"hero_1", "password", false, 200, "refresh_token"},
        {"hero_1", "passwort", false, 401, ""}, {"hero_2", "short", true, 400, "Пароль"},
        {"he", "password", true, 400, "Логин"}, {"Hero", "password", true, 400, "Логин"},
    };
    for (const auto& each : cases) {
        const HttpResult answer = stand.authenticate(each.login, each.password, each.create);
        EXPECT_EQ(answer.status, each.status) << each.login << " " << each.password << " " << answer.body;
        EXPECT_NE(answer.body.find(each.says), std::string::npos) << answer.body;
    }
    const std::string foreign = R"({"email":"me@example.org","password":"password"})";
    EXPECT_EQ(stand.ask("POST", "/v2/account/authenticate/email?create=false", foreign).status, 403);
}

TEST(Accounts, give_tokens_that_the_kingdom_server_can_check) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const auto claims = session_token::read(player.token, stand.keys.session);
    ASSERT_TRUE(claims);
    EXPECT_EQ(claims->usn, "hero");
    EXPECT_NEAR(static_cast<double>(claims->iat), clocks::device(), 5);
    EXPECT_GT(claims->exp, claims->iat + 600);
    EXPECT_FALSE(session_token::read(player.token, "another key"));
    EXPECT_FALSE(session_token::read(player.token + "A", stand.keys.session));

    struct stat about {};
    ASSERT_EQ(stat((stand.folder.path + "/keys.env").c_str(), &about), 0);
    EXPECT_EQ(about.st_mode & 0777, 0600u);
}

TEST(Accounts, lock_after_wrong_passwords) {
    const OwnTime time(1'800'000'000);
    Stand stand({.accounts = {.wrong_passwords = 3, .wrong_in_sum = 5, .lock = 60}});
    stand.sign_up("first");
    stand.sign_up("second");
    stand.sign_up("third");
    const auto tries = [&](const char* login, const char* password) {
        return stand.authenticate(login, password, false).status;
    };
    for (int i = 0; i < 3; ++i) EXPECT_EQ(tries("first", "wrong password"), 401);
    EXPECT_EQ(tries("first", "password"), 429);
    EXPECT_EQ(tries("second", "password"), 200);
    EXPECT_EQ(tries("second", "wrong password"), 401);
    EXPECT_EQ(tries("third", "password"), 429) << "too many from one address";
    time.pass(61);
    EXPECT_EQ(tries("first", "password"), 200);
}

TEST(Accounts, a_busy_server_locks_out_nobody) {
    Stand stand({.accounts = {.wrong_passwords = 2, .wrong_in_sum = 4}});
    for (const char* const login : {"first", "second", "third"}) stand.sign_up(login);
    std::vector<Task<HttpResult>> crowd;
    for (int i = 0; i < 4; ++i)
        for (const char* const login : {"first", "second", "third"})
            crowd.push_back(http::send(stand.wire, stand.sign_in(login, "password", false)));
    std::map<int, int> answers;
    for (Task<HttpResult>& task : crowd) ++answers[run(stand.wire, std::move(task)).status];
    EXPECT_GE(answers[200], 4);
    EXPECT_EQ(answers[200] + answers[503], 12);
    EXPECT_EQ(stand.authenticate("first", "password", false).status, 200);
}

TEST(Accounts, a_stranger_locks_out_nobody_else) {
    Stand stand({.accounts = {.wrong_passwords = 2, .wrong_in_sum = 3}});
    const Stand::Player player = stand.sign_up("hero");
    const auto sign_in = [&](const char* password, const char* address) {
        HttpCall call = stand.sign_in("hero", password, false);
        call.headers.push_back({"X-Forwarded-For", "10.0.0.1"});  // what a peer claims
        call.headers.push_back({"X-Forwarded-For", std::string("10.0.0.2, ") + address});
        return run(stand.wire, http::send(stand.wire, std::move(call))).status;
    };
    for (const int status : {401, 401, 429, 429}) EXPECT_EQ(sign_in("a wrong one", "10.0.0.3"), status);
    EXPECT_EQ(sign_in("password", "10.0.0.4"), 200);
    EXPECT_EQ(sign_in("a wrong one", "10.0.0.5"), 401);
    for (const int status : {401, 429}) EXPECT_EQ(sign_in("a wrong one", "10.0.0.6"), status) << "too many";
    EXPECT_EQ(sign_in("password", "10.0.0.7"), 200) << "the owner, for the first time there";
    EXPECT_EQ(sign_in("a wrong one", "2001:db8::1"), 401);
    EXPECT_EQ(sign_in("a wrong one", "2001:db8:0:ff::2"), 429) << "the same home";
    const std::string wish = json::text(std::string(R"({"old":"password","new":"new password"})"));
    EXPECT_EQ(stand.ask("POST", "/v2/rpc/acc_password", wish, player.token).status, 200);
}

TEST(Accounts, however_much_one_home_wants_others_wait_for_one_piece_of_it) {
    constexpr int CROWD = 30;
    const TemporaryFolder folder;
    Wire wire;
    Database database(folder.path + "/db");
    Accounts accounts(wire, database, {.password_cost = 10}, "key");
    const auto sign_up = [&](const std::string& name, const char* from) {
        return accounts.sign_up(name, name + "@login.x", "password", from);
    };
    const Session hero = accounts.session_of(run(wire, sign_up("hero", "elsewhere")).token);
    std::vector<Task<SignedIn>> newcomers;
    std::vector<Task<>> changes;
    for (int i = 0; i < CROWD / 2; ++i) {
        newcomers.push_back(sign_up("new" + std::to_string(i), "home"));
        changes.push_back(accounts.change_password(hero, "a wrong one", "new password", "home"));
    }
    run(wire, accounts.sign_in("hero@login.x", "password", "elsewhere"));
    EXPECT_LT(std::ranges::count_if(newcomers, &Task<SignedIn>::done), CROWD / 4);
    for (auto& each : newcomers) run(wire, std::move(each));
}

TEST(Accounts, an_old_password_opens_nothing_once_it_was_changed) {
    const TemporaryFolder folder;
    Wire wire;
    Database database(folder.path + "/db");
    Accounts accounts(wire, database, {.password_cost = 4}, "key");
    run(wire, accounts.sign_up("hero", "hero@login.x", "password", ""));
    Task<SignedIn> under_way = accounts.sign_in("hero@login.x", "password", "");
    database.change("UPDATE accounts SET password = 'another'");
    EXPECT_THROW(run(wire, std::move(under_way)), Refusal);
}

/// Accounts whose time the test moves.
struct Dated {
    const OwnTime time{1'800'000'000};
    const TemporaryFolder folder;
    Wire wire;
    Database database{folder.path + "/db"};
    Accounts accounts;

    explicit Dated(const AccountRules& rules) : accounts(wire, database, rules, "key") {
        for (const char* const name : {"hero", "other"})
            run(wire, accounts.sign_up(name, std::string(name) + "@login.x", "password", ""));
    }

    SignedIn sign_in(const std::string& name) {
        return run(wire, accounts.sign_in(name + "@login.x", "password", ""));
    }
    bool is_open(const SignedIn& session) {
        try {
            accounts.session_of(session.token);
            return true;
        } catch (const Refusal&) {
            return false;
        }
    }
};

TEST(Accounts, an_account_that_signs_in_without_pause_has_to_wait) {
    Dated backend({.right_passwords = 3, .lock = 60, .password_cost = 4});
    for (int i = 0; i < 3; ++i) backend.sign_in("hero");
    EXPECT_THROW(backend.sign_in("hero"), Refusal);
    backend.sign_in("other");
    backend.time.pass(61);
    backend.sign_in("hero");
}

TEST(Accounts, keep_the_sessions_that_were_used_last) {
    constexpr int DAY = 24 * 3600;
    Dated backend({.session_lasts = 30 * DAY, .sessions = 3, .password_cost = 4});
    std::vector<std::string> ended;
    const Connection hears =
        backend.accounts.session_ended.connect([&](const std::string& session) { ended.push_back(session); });
    const SignedIn phone = backend.sign_in("hero"), tablet = backend.sign_in("hero");
    for (int i = 0; i < 5; ++i) {
        backend.time.pass(100);
        backend.accounts.refresh(phone.refresh_token);
        backend.sign_in("hero");
    }
    EXPECT_TRUE(backend.is_open(phone)) << "used again and again";
    EXPECT_FALSE(backend.is_open(tablet));
    EXPECT_EQ(ended.size(), 5u) << "with the one of the sign-up";

    backend.time.pass(31 * DAY);
    backend.sign_in("other");
    Rows kept = backend.database.ask("SELECT count(*) FROM sessions");
    ASSERT_TRUE(kept.next());
    EXPECT_EQ(kept.whole(0), 1) << "all others have ended";
}

TEST(Accounts, limit_registrations) {
    Stand stand({.accounts = {.registrations = 1}});
    stand.sign_up("first");
    const HttpResult second = stand.authenticate("second", "password", true);
    EXPECT_EQ(second.status, 429);
    EXPECT_NE(second.body.find("регистрац"), std::string::npos);
}

TEST(Accounts, refresh_until_signed_out) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const auto refresh = [&] {
        return stand.ask("POST", "/v2/account/session/refresh",
                         R"({"token":")" + player.refresh_token + R"("})");
    };
    const Stand::Player again = Stand::player(refresh());
    EXPECT_EQ(again.uid, player.uid);
    EXPECT_EQ(refresh().status, 200) << "an answer that was lost can be asked for again";

    const std::string name = R"({"display_name":"Герой"})";
    EXPECT_EQ(stand.ask("PUT", "/v2/account", name, again.token).status, 200);
    EXPECT_EQ(stand.ask("PUT", "/v2/account", name).status, 401);
    EXPECT_EQ(stand.ask("POST", "/v2/session/logout", "{}", again.token).status, 200);
    EXPECT_EQ(stand.ask("PUT", "/v2/account", name, again.token).status, 401);
    EXPECT_EQ(refresh().status, 401);
}

TEST(Accounts, refresh_tokens_tell_how_long_they_last) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const auto parts = text::split(player.refresh_token, ".");
    ASSERT_EQ(parts.size(), 3u);
    const auto claims = parsed<SessionClaims>(base64::decode_url(parts[1]).value_or(""));
    EXPECT_EQ(claims.uid, player.uid);
    EXPECT_NEAR(static_cast<double>(claims.exp), clocks::device() + AccountRules{}.session_lasts, 5);

    const auto refresh = [&](const std::string& token) {
        return stand.ask("POST", "/v2/account/session/refresh", R"({"token":")" + token + R"("})").status;
    };
    EXPECT_EQ(refresh(parts[2]), 200) << "once they had no other part";
    EXPECT_EQ(refresh(player.token), 401);
    EXPECT_EQ(refresh(parts[0] + "." + parts[1] + "."), 401);
    EXPECT_EQ(stand.ask("GET", "/v2/group", "", player.refresh_token).status, 401);
}

TEST(Accounts, a_new_password_ends_the_other_sessions) {
    Stand stand;
    const Stand::Player here = stand.sign_up("hero");
    const Stand::Player elsewhere = Stand::player(stand.authenticate("hero", "password", false));
    const auto change = [&](const std::string& before, const std::string& after) {
        const std::string wish = R"({"old":")" + before + R"(","new":")" + after + R"("})";
        return stand.ask("POST", "/v2/rpc/acc_password", json::text(wish), here.token).status;
    };
    EXPECT_EQ(change("wrong one", "new password"), 401);
    EXPECT_EQ(change("password", "short"), 400);
    EXPECT_EQ(change("password", "new password"), 200);
    EXPECT_EQ(stand.ask("GET", "/v2/group", "", elsewhere.token).status, 401);
    EXPECT_EQ(stand.ask("GET", "/v2/group", "", here.token).status, 200);
    EXPECT_EQ(stand.authenticate("hero", "password", false).status, 401);
    EXPECT_EQ(stand.authenticate("hero", "new password", false).status, 200);
}

TEST(Accounts, no_secret_reaches_the_log) {
    std::string log;
    logs::set_level(logs::Level::debug);
    logs::set_sink([&](logs::Level, std::string_view line) { log += line; });
    {
        Stand stand;
        const Stand::Player player = stand.sign_up("hero");
        stand.authenticate("hero", "a wrong password", false);
        stand.rpc("ks_save", "nonsense");
        stand.ask("GET", "/v2/nowhere?token=" + player.token, "", player.token);
        WebSocket socket(stand.wire, "ws://127.0.0.1:" + std::to_string(stand.backend.port()) +
                                         "/ws?token=x" + player.token);
        run_until(stand.wire, [&] { return socket.state() == WebSocket::State::closed; });
        for (const std::string& secret : {player.token, player.refresh_token, stand.keys.http,
                                          stand.keys.session, std::string("password")})
            EXPECT_EQ(log.find(secret), std::string::npos) << log;
    }
    logs::set_sink({});
    logs::set_level(logs::Level::info);
}
