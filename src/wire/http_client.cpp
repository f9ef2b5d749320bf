#include <fmt/format.h>

#include <boost/beast/http/parser.hpp>

#include "wire/http.h"
#include "wire/http_stream.h"

namespace {

constexpr std::size_t KEPT_CONNECTIONS = 8;

/// A request under way. It outlives the task that asked until its connection has noticed.
struct Exchange {
    HttpCall call;
    HttpResult result;
    Moment over;
    bool is_over = false;
    std::optional<Stream> stream;
    Timer timeout;

    Exchange(Wire::Inside& wire, HttpCall asked) : call(std::move(asked)), timeout(wire.context) {}

    void finish(HttpResult with) {
        if (is_over) return;
        is_over = true;
        result = std::move(with);
        timeout.cancel();
        over.come();
    }

    /// Lets nothing more come of it.
    void give_up() {
        is_over = true;
        timeout.cancel();
        if (stream) stream->close();
    }
};

struct Reply {
    HttpResult result;
    bool stays_open = false;
};

std::string text_of(const HttpCall& call, const Url& url) {
    std::string text = fmt::format("{} {} HTTP/1.1\r\nHost: {}\r\n", call.method, url.target, url.authority);
    for (const HttpHeader& header : call.headers) text += header.name + ": " + header.value + "\r\n";
    if (!call.body.empty() || call.method != "GET")
        text += fmt::format("Content-Length: {}\r\n", call.body.size());
    return text + "\r\n" + call.body;
}

/// Takes a connection from those kept for an origin.
std::optional<Stream> take_kept(Wire::Inside& wire, const std::string& origin) {
    for (auto kept = wire.kept.begin(); kept != wire.kept.end(); ++kept) {
        if (kept->origin != origin) continue;
        Stream stream = std::move(kept->stream);
        wire.kept.erase(kept);
        return stream;
    }
    return {};
}

void keep(Wire::Inside& wire, const std::string& origin, Stream stream) {
    stream.close_never();
    if (wire.kept.size() == KEPT_CONNECTIONS) wire.kept.erase(wire.kept.begin());
    wire.kept.push_back({origin, std::move(stream)});
}

/// Sends the request and reads the answer. `heard` tells whether anything came back.
Work<Reply> converse(Exchange& exchange, const std::string& request, bool& heard) {
    const HttpCall& call = exchange.call;
    if (call.stall > 0) exchange.stream->close_after(call.stall);
    co_await exchange.stream->write(request);

    std::string buffer;
    beast::http::response_parser<beast::http::string_body> parser;
    parser.body_limit(call.limit);
    if (call.method == "HEAD") parser.skip(true);
    try {
        co_await read_message(*exchange.stream, buffer, parser, false, call.stall);
    } catch (const std::exception&) {
        heard = parser.got_some();
        throw;
    }
    const int status = static_cast<int>(parser.get().result_int());
    co_return Reply{{status, std::move(parser.get().body()), {}}, parser.keep_alive() && buffer.empty()};
}

/// Carries a request out, over a connection that is open already where that is safe.
Work<> carry_out(Wire::Inside& wire, std::shared_ptr<Exchange> exchange) {
    std::string failure;
    try {
        const Url url = parse_url(exchange->call.url);
        const std::string origin = (url.secure ? "https://" : "http://") + url.host + ":" + url.port;
        const std::string request = text_of(exchange->call, url);
        // A server may close a kept connection at the same moment, and nobody knows whether it took what was
        // sent. So only what can be asked twice goes there.
        if (exchange->call.method == "GET") exchange->stream = take_kept(wire, origin);
        for (bool reused = exchange->stream.has_value();; reused = false) {
            if (!reused) {
                exchange->stream.emplace(wire.context);
                if (exchange->call.stall > 0) exchange->stream->close_after(exchange->call.stall);
                co_await exchange->stream->connect(url, wire);
            }
            if (exchange->is_over) co_return;
            bool heard = false;
            try {
                Reply reply = co_await converse(*exchange, request, heard);
                if (reply.stays_open && !exchange->is_over) {
                    keep(wire, origin, std::move(*exchange->stream));
                    exchange->stream.reset();
                }
                exchange->finish(std::move(reply.result));
                co_return;
            } catch (const boost::system::system_error&) {
                if (!reused || heard || exchange->is_over) throw;
            }
        }
    } catch (const std::exception& error) {
        failure = reason_of(error);
    }
    exchange->finish({0, {}, std::move(failure)});
}

}  // namespace

Task<HttpResult> http::send(Wire& wire, HttpCall call) {
    struct Owner {
        std::shared_ptr<Exchange> exchange;
        ~Owner() { exchange->give_up(); }
    };
    const Owner owner{std::make_shared<Exchange>(wire.inside(), std::move(call))};
    const auto exchange = owner.exchange;
    exchange->timeout.expires_after(in_seconds(exchange->call.timeout));
    exchange->timeout.async_wait([exchange](const error_code& stopped) {
        if (!stopped) exchange->finish({0, {}, "no answer in time"});
    });
    wire.inside().start(carry_out(wire.inside(), exchange));
    if (!exchange->is_over) co_await exchange->over.next();
    co_return std::move(exchange->result);
}
