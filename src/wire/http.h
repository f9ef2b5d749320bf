#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "wire/wire.h"

struct HttpHeader {
    std::string name, value;
};

/// What a server is asked.
struct HttpRequest {
    std::string method = "GET";
    std::string path;   ///< without the query
    std::string query;  ///< what follows the "?", as it stands
    std::vector<HttpHeader> headers;
    std::string body;
    std::string peer;  ///< the network that asks: see `wire/network.h`

    /// The last of that name, where a proxy adds its own; "" when there is none.
    std::string_view header(std::string_view name) const;
    /// A value of the query, decoded; nothing when the key isn't there.
    std::optional<std::string> query_value(std::string_view key) const;
};

struct HttpAnswer {
    int status = 200;
    std::string body;
    std::string file;  ///< a path: what this file holds is the body; without it the answer is 404
    std::string type = "application/json; charset=utf-8";
    bool breaks_off = false;  ///< send half of it and hang up, so that others can test what they do then
};

/// What a client asks.
struct HttpCall {
    std::string method = "GET";
    std::string url;
    std::vector<HttpHeader> headers;
    std::string body;
    double timeout = 15;                       ///< seconds for all of it
    double stall = 0;                          ///< seconds in which something must come; 0: no such limit
    std::size_t limit = std::size_t{8} << 20;  ///< a longer answer is none
};

struct HttpResult {
    int status = 0;  ///< 0: no answer came
    std::string body;
    std::string failure;  ///< why none came, for the log
};

namespace http {

/// Asks a server. The request ends with its task.
Task<HttpResult> send(Wire& wire, HttpCall call);

/// Text for a path or a query: all but letters, digits and "-._~" becomes "%" and two digits.
std::string encode(std::string_view text);
/// The reverse. A "%" without two digits after it stands for itself.
std::string decode(std::string_view text);

}  // namespace http
