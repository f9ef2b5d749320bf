#include "net/backend_client.h"

#include "base/base64.h"
#include "base/format.h"
#include "base/log.h"
#include "base/text.h"

namespace {

struct ErrorBody {
    std::string message;
    static constexpr Fields fields{field("message", &ErrorBody::message)};
};

/// Some networks answer everything with a page of their own, or lead there.
bool is_of_backend(const HttpResult& result) {
    constexpr int MOVED = 300, REFUSED = 400;
    if (result.status < MOVED && result.body.empty()) return true;
    const bool is_object = json::Reader(result.body).kind() == json::Reader::Kind::object;
    return is_object && (result.status < MOVED || result.status >= REFUSED);
}

}  // namespace

Task<BackendAnswer> backend_client::ask(Wire& wire, KingdomHost host, std::string method, std::string path,
                                        std::string body, std::string token) {
    if (!host.has_backend()) co_return BackendAnswer{0, {}, "стенд без Nakama"};
    HttpCall call;
    call.method = std::move(method);
    call.url = host.backend() + path;
    call.headers = {{"Content-Type", "application/json"},
                    {"Authorization",
                     token.empty() ? "Basic " + base64::encode(host.server_key + ":") : "Bearer " + token}};
    call.body = std::move(body);
    logs::info("NET → {}", call.url.substr(0, call.url.find('?')));

    HttpResult result = co_await http::send(wire, std::move(call));
    if (result.status == 0 || !is_of_backend(result)) {
        logs::info("NET {} {}", result.status, result.failure);
        co_return BackendAnswer::lost();
    }
    BackendAnswer answer{result.status, std::move(result.body), {}};
    if (answer.status >= 400) {
        const std::string message = answer.read<ErrorBody>().message;
        answer.error = clean_error(message.empty() ? text::filled("ошибка %d", answer.status) : message);
    }
    co_return answer;
}

std::string backend_client::clean_error(std::string_view message) {
    std::string clean = text::trim(message);
    constexpr std::string_view START = "Error:";
    if (clean.starts_with(START)) clean = text::trim(std::string_view(clean).substr(START.size()));
    if (const auto place = clean.find(" at "); place != clean.npos && place > 0) clean.resize(place);
    return clean.empty() ? "Ошибка сервера" : text::capitalized(clean);
}
