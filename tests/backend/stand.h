#pragma once

#include <string>

#include "backend/backend.h"
#include "base/base64.h"
#include "base/json_reader.h"
#include "tests/base/temporary_folder.h"
#include "tests/wire/running.h"

/// A backend in an empty folder, and somebody who asks it.
struct Stand {
    inline static const std::string SERVER_KEY = "Basic " + base64::encode("a key:");

    TemporaryFolder folder;
    Wire wire;
    Backend backend;
    Keys keys;

    explicit Stand(BackendRules rules = {})
        : backend(wire, ready(std::move(rules))), keys(Keys::of_folder(folder.path)) {}

    /// Asks as somebody with this token; without one as a client that has none yet and shows the server key.
    HttpResult ask(const std::string& method, const std::string& path, const std::string& body = "",
                   const std::string& token = "") {
        return run(wire, http::send(wire, call(method, path, body, token)));
    }
    HttpCall call(const std::string& method, const std::string& path, const std::string& body,
                  const std::string& token = "") {
        return {.method = method,
                .url = "http://127.0.0.1:" + std::to_string(backend.port()) + path,
                .headers = {{"Content-Type", "application/json"},
                            {"Authorization", token.empty() ? SERVER_KEY : "Bearer " + token}},
                .body = body};
    }

    /// Asks as the kingdom server.
    HttpResult rpc(const std::string& operation, const std::string& body) {
        return ask("POST", "/v2/rpc/" + operation + "?http_key=" + keys.http + "&unwrap", body);
    }

    HttpCall sign_in(const std::string& login, const std::string& password, bool create) {
        return call("POST",
                    "/v2/account/authenticate/email?create=" + std::string(create ? "true" : "false") +
                        "&username=" + login,
                    R"({"email":")" + login + R"(@login.test","password":")" + password + R"("})");
    }
    HttpResult authenticate(const std::string& login, const std::string& password, bool create) {
        return run(wire, http::send(wire, sign_in(login, password, create)));
    }

    struct Player {
        std::string token, refresh_token, uid;
        static constexpr Fields fields{field("token", &Player::token, required),
                                       field("refresh_token", &Player::refresh_token, required)};
        static constexpr auto keyless = std::tuple{&Player::uid};
    };

    /// The session in an answer.
    static Player player(const HttpResult& answer);
    Player sign_up(const std::string& login) { return player(authenticate(login, "password", true)); }

  private:
    BackendRules ready(BackendRules rules) {
        rules.folder = folder.path;
        rules.server_key = "a key";
        rules.accounts.password_cost = 4;
        return rules;
    }
};

/// A record from an answer's text.
template <class T>
T parsed(const std::string& text) {
    T value;
    if (const auto fault = json::parse(text, value)) ADD_FAILURE() << fault->text() << " in " << text;
    return value;
}
