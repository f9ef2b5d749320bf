#include "wire/server.h"

#include <fmt/format.h>
#include <sys/resource.h>

#include <boost/beast/http/parser.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <limits>
#include <set>
#include <stdexcept>

#include "base/clock.h"
#include "base/log.h"
#include "wire/http_stream.h"

namespace {

constexpr std::uint32_t HEAD_LIMIT = 16 << 10;
constexpr char TLS_BEGINS = 0x16;
constexpr double NEVER = std::numeric_limits<double>::infinity();

using RequestParser = beast::http::request_parser<beast::http::string_body>;

/// One peer that asks for answers. It becomes a WebSocket or goes with its last answer.
struct Peer {
    Stream stream;
    Bell answered;
    std::string address;
    std::shared_ptr<void> place;  ///< see `Server::Inside::places`
    std::string buffer;           ///< what came beyond the last request
    /// Since when it keeps us waiting; NEVER while it waits for an answer.
    double waited_for = clocks::steady();

    Peer(Tcp socket, std::string from, std::shared_ptr<void> place)
        : stream(std::move(socket)),
          answered(stream.get_executor()),
          address(std::move(from)),
          place(std::move(place)) {}
};

HttpRequest head_of(const Peer& peer, const BeastRequest& message) {
    HttpRequest request;
    request.method = message.method_string();
    const std::string_view target = message.target();
    const auto path_end = std::min(target.find('?'), target.size());
    request.path = target.substr(0, path_end);
    request.query = target.substr(std::min(path_end + 1, target.size()));
    for (const auto& field : message) request.headers.push_back({field.name_string(), field.value()});
    request.peer = peer.address;
    return request;
}

std::string text_of(const HttpAnswer& answer, bool stays_open) {
    const std::string_view reason = beast::http::obsolete_reason(beast::http::int_to_status(answer.status));
    return fmt::format(
        "HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nCache-Control: no-cache\r\n"
        "Connection: {}\r\n\r\n{}",
        answer.status, reason, answer.type, answer.body.size(), stays_open ? "keep-alive" : "close",
        answer.body);
}

/// Each connection takes a file handle. The system grants more of them than a program has, but only on
/// demand.
void ask_for_handles(int connections) {
    constexpr int OTHERS = 100;
    rlimit handles{};
    getrlimit(RLIMIT_NOFILE, &handles);
    const auto wanted = std::min(static_cast<rlim_t>(connections + OTHERS), handles.rlim_max);
    if (wanted <= handles.rlim_cur) return;
    handles.rlim_cur = wanted;
    setrlimit(RLIMIT_NOFILE, &handles);
}

HttpAnswer refusal(int status, std::string_view message) {
    return {status, R"({"message":")" + std::string(message) + R"("})"};
}

}  // namespace

struct Server::Inside {
    using Acceptor = asio::basic_socket_acceptor<asio::ip::tcp, asio::io_context::executor_type>;

    Wire::Inside& wire;
    ServerRules rules;
    Answer answer;
    Accept accept;
    Acceptor acceptor;
    std::optional<asio::ssl::context> tls;
    std::set<Peer*> peers;
    std::shared_ptr<void> places =
        std::make_shared<char>();  ///< held by each connection, so that they are counted
    Tasks tasks;                   ///< the answers under way
    bool stopped = false;

    Inside(Wire::Inside& wire, ServerRules given, Answer answers, Accept accepts);
    void stop();
    bool make_room();

    using Self = std::shared_ptr<Inside>;
    static Work<> listen(Self self);
    static Work<> serve(Self self, std::shared_ptr<Peer> peer);
    static Work<> answer_all(Self self, std::shared_ptr<Peer> peer);
    static Work<bool> read_head(const ServerRules& rules, std::shared_ptr<Peer> peer, RequestParser& parser);
    static Work<HttpAnswer> ask(Self self, std::shared_ptr<Peer> peer, HttpRequest request);
};

Server::Inside::Inside(Wire::Inside& wire, ServerRules given, Answer answers, Accept accepts)
    : wire(wire),
      rules(std::move(given)),
      answer(std::move(answers)),
      accept(std::move(accepts)),
      acceptor(wire.context) {
    ask_for_handles(rules.connections);
    const asio::ip::tcp::endpoint where(asio::ip::make_address(rules.address),
                                        static_cast<std::uint16_t>(rules.port));
    acceptor.open(where.protocol());
    acceptor.set_option(Acceptor::reuse_address(true));
    error_code failure;
    acceptor.bind(where, failure);
    if (failure) throw std::runtime_error(fmt::format("port {}: {}", rules.port, failure.message()));
    acceptor.listen();
    if (rules.certificate.empty()) return;
    tls.emplace(asio::ssl::context::tls_server);
    tls->use_certificate_chain(asio::buffer(rules.certificate));
    tls->use_private_key(asio::buffer(rules.certificate_key), asio::ssl::context::pem);
}

void Server::Inside::stop() {
    stopped = true;
    error_code ignored;
    acceptor.close(ignored);
    tasks.clear();
    for (Peer* const peer : peers) {
        peer->stream.close();
        peer->answered.ring();
    }
}

/// Hangs up on the peer that has kept us waiting the longest: silent ones must not shut out all others. False
/// when there is none.
bool Server::Inside::make_room() {
    const auto slowest = std::min_element(peers.begin(), peers.end(), [](const Peer* a, const Peer* b) {
        return a->waited_for < b->waited_for;
    });
    if (slowest == peers.end() || (*slowest)->waited_for == NEVER) return false;
    (*slowest)->stream.close();
    peers.erase(slowest);
    return true;
}

Work<> Server::Inside::listen(Self self) {
    while (!self->stopped) {
        error_code failure;
        Tcp socket(self->wire.context);
        co_await self->acceptor.async_accept(socket, asio::redirect_error(use_work, failure));
        if (self->stopped) co_return;
        if (failure) {
            // Out of file handles, mostly: others must close first.
            logs::warning("no connection accepted: {}", failure.message());
            Timer pause(self->wire.context, in_seconds(0.1));
            co_await pause.async_wait(use_work);
            continue;
        }
        const auto from = socket.remote_endpoint(failure);
        if (failure) continue;
        if (self->places.use_count() > self->rules.connections && !self->make_room()) continue;
        socket.set_option(asio::ip::tcp::no_delay(true), failure);
        const auto peer = std::make_shared<Peer>(std::move(socket), from.address().to_string(), self->places);
        self->wire.start(serve(self, peer));
    }
}

Work<> Server::Inside::serve(Self self, std::shared_ptr<Peer> peer) {
    self->peers.insert(peer.get());
    try {
        co_await answer_all(self, peer);
    } catch (const std::exception& error) {
        logs::debug("a connection from {} ended: {}", peer->address, reason_of(error));
    }
    self->peers.erase(peer.get());
}

Work<> Server::Inside::answer_all(Self self, std::shared_ptr<Peer> peer) {
    Stream& stream = peer->stream;
    const ServerRules& rules = self->rules;
    stream.close_after(rules.patience);
    if (self->tls) {
        peer->buffer.resize(1024);
        peer->buffer.resize(co_await stream.read(peer->buffer.data(), peer->buffer.size()));
        if (peer->buffer.starts_with(TLS_BEGINS))
            co_await stream.accept_tls(*self->tls, std::exchange(peer->buffer, {}));
    }

    for (bool stays_open = true; stays_open && !self->stopped;) {
        RequestParser parser;
        parser.header_limit(HEAD_LIMIT);
        parser.body_limit(boost::none);
        const bool whole = co_await read_head(rules, peer, parser);
        HttpRequest request = head_of(*peer, parser.get());
        stream.close_after(rules.patience);

        HttpAnswer answer;
        const std::size_t limit = rules.body_of ? rules.body_of(request) : rules.body;
        if (!whole) {
            stays_open = false;
            answer = co_await ask(self, peer, std::move(request));
        } else if (self->accept && beast::websocket::is_upgrade(parser.get())) {
            stream.close_never();
            self->peers.erase(peer.get());
            auto socket = co_await accept_socket(std::move(stream), parser.get(), rules.socket, peer->place);
            if (socket && !self->stopped) self->accept(std::move(*socket), std::move(request));
            co_return;
        } else if (parser.content_length().value_or(0) > limit) {
            stays_open = false;
            answer = refusal(413, "Слишком длинный запрос");
        } else {
            parser.body_limit(limit);
            co_await read_message(stream, peer->buffer, parser, false);
            stays_open = parser.keep_alive() && !rules.answers_halves;
            request.body = std::move(parser.get().body());
            stream.close_never();
            answer = co_await ask(self, peer, std::move(request));
        }
        if (self->stopped) co_return;

        std::string text = text_of(answer, stays_open);
        stream.close_after(rules.patience);
        if (answer.breaks_off) {
            text.resize(text.size() - answer.body.size() / 2 - 1);
            stays_open = false;
        }
        co_await stream.write(text);
        stream.close_after(rules.patience);
    }
}

/// False when only half of it came in time, and that is enough.
Work<bool> Server::Inside::read_head(const ServerRules& rules, std::shared_ptr<Peer> peer,
                                     RequestParser& parser) {
    if (!rules.answers_halves) {
        co_await read_message(peer->stream, peer->buffer, parser, true);
        co_return true;
    }
    peer->stream.close_never();
    Timer hurry(peer->stream.get_executor(), in_seconds(rules.patience));
    hurry.async_wait([peer](const error_code& stopped) {
        if (!stopped) peer->stream.interrupt();
    });
    try {
        co_await read_message(peer->stream, peer->buffer, parser, true);
        co_return true;
    } catch (const boost::system::system_error& error) {
        if (error.code() != asio::error::operation_aborted) throw;
    }
    co_return false;
}

Work<HttpAnswer> Server::Inside::ask(Self self, std::shared_ptr<Peer> peer, HttpRequest request) {
    struct Pending {
        HttpAnswer answer;
        bool done = false;
    };
    if (!self->answer) co_return refusal(404, "Здесь ничего нет");

    const auto pending = std::make_shared<Pending>();
    const auto wait_for_answer = [](Self server, std::shared_ptr<Peer> asking, std::shared_ptr<Pending> to,
                                    HttpRequest asked) -> Task<> {
        try {
            to->answer = co_await server->answer(std::move(asked));
        } catch (const std::exception& error) {
            logs::error("a request failed: {}", error.what());
            to->answer = refusal(500, "Ошибка сервера");
        }
        to->done = true;
        asking->answered.ring();
    };
    self->tasks.add(wait_for_answer(self, peer, pending, std::move(request)));
    peer->waited_for = NEVER;
    while (!pending->done && !self->stopped) co_await peer->answered.wait();
    peer->waited_for = clocks::steady();
    co_return std::move(pending->answer);
}

Server::Server(Wire& wire, ServerRules rules, Answer answer, Accept accept)
    : inside_(
          std::make_shared<Inside>(wire.inside(), std::move(rules), std::move(answer), std::move(accept))) {
    wire.inside().start(Inside::listen(inside_));
}

Server::~Server() { inside_->stop(); }

int Server::port() const { return inside_->acceptor.local_endpoint().port(); }
