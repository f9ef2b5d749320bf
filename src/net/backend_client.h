#pragma once

#include <algorithm>
#include <array>

#include "base/json_reader.h"
#include "content/kingdom_host.h"
#include "wire/http.h"

/// Seconds before a lost line is tried again, by the number of tries before.
constexpr int retry_pause(std::size_t tries) {
    constexpr std::array PAUSES{3, 5, 10, 20, 30};
    return PAUSES[std::min(tries, PAUSES.size() - 1)];
}

/// What came of a request to the backend.
struct BackendAnswer {
    int status = 0;  ///< 0: nobody answered
    std::string body;
    std::string error;  ///< for the player; empty when all went well

    static BackendAnswer lost() { return {0, {}, "Нет связи с сервером"}; }

    bool ok() const { return error.empty(); }
    /// Nobody knows whether the request was carried out.
    bool is_lost() const { return !ok() && (status == 0 || status >= 500); }

    template <class T>
    T read() const {
        T value;
        if (json::parse(body, value, {.form = Form::wire})) value = {};
        return value;
    }
};

namespace backend_client {

/// Asks the backend: with a session's token, or with the server key when that is empty.
Task<BackendAnswer> ask(Wire& wire, KingdomHost host, std::string method, std::string path, std::string body,
                        std::string token);

/// What a server says of a fault, as a player may read it: "Error: bad tag at line 7" is "Bad tag".
std::string clean_error(std::string_view message);

}  // namespace backend_client
