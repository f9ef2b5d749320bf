/*
 * Runs a backend and its client in one process, both on the same wire, so a benchmark can send
 * real HTTP requests without a second program. The helpers build a request, hand it to the wire as
 * a task and pump the wire until that task is done. A call therefore returns only with its result,
 * and the backend gets its turns while the caller waits.
 */
#pragma once

#include <string>

#include "backend/backend.h"
#include "base/base64.h"
#include "tests/base/temporary_folder.h"

constexpr std::size_t RECORD = 50'000;  ///< bytes of a player's record

inline HttpCall sign_in(const std::string& server, const std::string& login, bool create) {
    const std::string rest = std::string(create ? "true" : "false") + "&username=" + login;
    return {.method = "POST",
            .url = server + "/v2/account/authenticate/email?create=" + rest,
            .headers = {{"Authorization", "Basic " + base64::encode(":")}},
            .body = R"({"email":")" + login + R"(@login.x","password":"password"})"};
}

/// A backend and somebody who asks it, each time in an empty folder.
struct Stand {
    // The order of these members matters: the backend is built from the folder's path and the
    // wire, so both must come before it, and they outlive it because members are destroyed in
    // reverse. The key is read from the folder last, after the backend has been built there.
    TemporaryFolder folder;
    Wire wire;
    Backend backend;
    std::string http_key;

    explicit Stand(ServerRules server = {}, int password_cost = 4)
        : backend(wire, {.folder = folder.path,
                         .server = std::move(server),
                         .accounts = {.registrations = 1'000'000, .password_cost = password_cost}}),
          http_key(Keys::of_folder(folder.path).http) {}

    std::string url(const std::string& rest) {
        return "http://127.0.0.1:" + std::to_string(backend.port()) + rest;
    }

    template <class T>
    T run(Task<T> task) {
        while (!task.done()) wire.wait(1);
        return task.take();
    }
    HttpResult post(const std::string& path, std::string body) {
        return run(http::send(
            wire, {.method = "POST", .url = url(path), .body = std::move(body), .limit = 16 << 20}));
    }
    HttpResult rpc(const std::string& operation, std::string body) {
        return post("/v2/rpc/" + operation + "?unwrap&http_key=" + http_key, std::move(body));
    }
    HttpResult authenticate(const std::string& login, bool create) {
        return run(http::send(wire, sign_in(url(""), login, create)));
    }
};

/// A player's record as the kingdom server would send it: 50 KB of short values.
inline std::string record() {
    // The leading 0 lets each further element begin with a comma. With 10 bytes at the start and
    // 47 for each entry, the loop stops after 1064 entries at 50,018 bytes.
    std::string text = "{\"list\":[0";
    while (text.size() < RECORD) text += ",{\"key\":\"farm\",\"level\":12,\"start\":1798720000.5}";
    return text + "]}";
}

/// What follows this text, until the next quotation mark.
inline std::string between(const std::string& text, const std::string& before) {
    // The searched text must occur. If no quotation mark follows it, everything to the end is
    // returned.
    const auto at = text.find(before) + before.size();
    return text.substr(at, text.find('"', at) - at);
}
