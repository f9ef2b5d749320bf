#include "wire/server.h"

#include <fmt/format.h>
#include <malloc.h>
#include <sys/resource.h>

#include <boost/beast/http/parser.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <deque>
#include <limits>
#include <set>
#include <stdexcept>

#include "base/clock.h"
#include "base/log.h"
#include "base/text.h"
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
    /// Since when it keeps us waiting; NEVER while it waits for an answer, or is one of our own.
    double waited_for = clocks::steady();
    bool is_own = false;  ///< by its last request

    Peer(Tcp socket, std::string from, std::shared_ptr<void> place)
        : stream(std::move(socket)),
          answered(stream.get_executor()),
          address(std::move(from)),
          place(std::move(place)) {}
};

/// Takes the path and the query from what a request asks for.
void set_target(HttpRequest& request, std::string_view target) {
    const auto path_end = std::min(target.find('?'), target.size());
    request.path = target.substr(0, path_end);
    request.query = target.substr(std::min(path_end + 1, target.size()));
}

HttpRequest head_of(const Peer& peer, const BeastRequest& message) {
    HttpRequest request;
    request.method = message.method_string();
    set_target(request, message.target());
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

/// Long messages take large blocks. If each went back to the system at once, most of the time would go into
/// pages of memory that come and go.
void keep_memory() {
#ifdef __GLIBC__
    constexpr int LARGE_BLOCK = 32 << 20, SPARE = 64 << 20;
    mallopt(M_MMAP_THRESHOLD, LARGE_BLOCK);
    mallopt(M_TRIM_THRESHOLD, SPARE);
#endif
}

HttpAnswer refusal(int status, std::string_view message) {
    return {status, R"({"message":")" + std::string(message) + R"("})"};
}

/// Reads what follows a head. False when it is longer than allowed.
Work<bool> read_body(Peer& peer, RequestParser& parser, std::size_t limit) {
    if (parser.content_length().value_or(0) > limit) co_return false;
    parser.body_limit(limit);
    try {
        co_await read_message(peer.stream, peer.buffer, parser, false);
        co_return true;
    } catch (const boost::system::system_error& error) {
        if (error.code() != beast::http::error::body_limit) throw;
    }
    co_return false;
}

/// Answers a peer and hangs up.
Work<> say_last(Peer& peer, const HttpAnswer& answer, double patience) {
    std::string text = text_of(answer, false);
    if (answer.breaks_off) text.resize(text.size() - answer.body.size() / 2 - 1);
    peer.stream.close_after(patience);
    co_await peer.stream.write(text);
    // Who closes while something still comes resets the connection, and the answer is lost.
    peer.stream.end_writing();
    text.resize(16 << 10);
    for (std::size_t more = 1; more > 0;) more = co_await peer.stream.read(text.data(), text.size());
}

/// What comes of a request until its head is whole or its time over.
Work<std::string> read_half(std::shared_ptr<Peer> peer, double patience) {
    const double end = clocks::steady() + patience;
    const auto reading = std::make_shared<char>();  // what comes after it is not interrupted
    Timer hurry(peer->stream.get_executor(), in_seconds(patience));
    hurry.async_wait([peer, reading = std::weak_ptr(reading)](const error_code& stopped) {
        if (!stopped && !reading.expired()) peer->stream.interrupt();
    });
    std::string text = std::move(peer->buffer), chunk(1024, '\0');
    try {
        while (text.find("\r\n\r\n") == std::string::npos && text.size() < HEAD_LIMIT &&
               clocks::steady() < end) {
            const std::size_t size = co_await peer->stream.read(chunk.data(), chunk.size());
            if (size == 0) break;
            text.append(chunk, 0, size);
        }
    } catch (const boost::system::system_error& error) {
        if (error.code() != asio::error::operation_aborted) throw;
    }
    co_return text;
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
    // Held by each connection for requests, and by each WebSocket, so that they are counted.
    std::shared_ptr<void> places = std::make_shared<char>(), socket_places = std::make_shared<char>();
    std::deque<std::weak_ptr<SocketPlace>> guests;  ///< the oldest first
    Tasks tasks;                                    ///< the answers under way
    bool stopped = false;

    Inside(Wire::Inside& wire, ServerRules given, Answer answers, Accept accepts);
    void stop();
    bool is_full() const { return places.use_count() + socket_places.use_count() - 2 >= rules.connections; }
    bool make_room();
    std::shared_ptr<SocketPlace> place_for_guest();
    std::optional<HttpAnswer> refuse_socket(const HttpRequest& request) const;

    using Self = std::shared_ptr<Inside>;
    static Work<> listen(Self self);
    static Work<> serve(Self self, std::shared_ptr<Peer> peer);
    static Work<> answer_all(Self self, std::shared_ptr<Peer> peer);
    static Work<bool> answer_next(Self self, std::shared_ptr<Peer> peer);
    static Work<> answer_half(Self self, std::shared_ptr<Peer> peer);
    static Work<HttpAnswer> ask(Self self, std::shared_ptr<Peer> peer, HttpRequest request);
    static Work<> open_socket(Self self, std::shared_ptr<Peer> peer, const BeastRequest& head,
                              HttpRequest request);
};

Server::Inside::Inside(Wire::Inside& wire, ServerRules given, Answer answers, Accept accepts)
    : wire(wire),
      rules(std::move(given)),
      answer(std::move(answers)),
      accept(std::move(accepts)),
      acceptor(wire.context) {
    ask_for_handles(rules.connections);
    keep_memory();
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

/// Whoever opens sockets and says nothing pushes out only others who have not said who they are.
std::shared_ptr<SocketPlace> Server::Inside::place_for_guest() {
    const auto place = std::make_shared<SocketPlace>(SocketPlace{.counted = socket_places});
    if (rules.guests == 0) return place;
    std::erase_if(guests, [](const std::weak_ptr<SocketPlace>& each) {
        const auto guest = each.lock();
        return !guest || !guest->is_guest;
    });
    guests.push_back(place);
    if (guests.size() > static_cast<std::size_t>(rules.guests)) {
        if (const auto oldest = guests.front().lock(); oldest->hang_up) oldest->hang_up();
        guests.pop_front();
    }
    return place;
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
        if (self->is_full() && !self->make_room()) continue;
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
    peer->stream.close_after(self->rules.patience);
    if (self->tls) {
        peer->buffer.resize(1024);
        peer->buffer.resize(co_await peer->stream.read(peer->buffer.data(), peer->buffer.size()));
        if (peer->buffer.starts_with(TLS_BEGINS))
            co_await peer->stream.accept_tls(*self->tls, std::exchange(peer->buffer, {}));
    }
    if (self->rules.answers_halves) {
        co_await answer_half(self, peer);
    } else {
        for (bool goes_on = true; goes_on;) goes_on = co_await answer_next(self, peer);
    }
}

/// False when this was the last request.
Work<bool> Server::Inside::answer_next(Self self, std::shared_ptr<Peer> peer) {
    const ServerRules& rules = self->rules;
    RequestParser parser;
    parser.header_limit(HEAD_LIMIT);
    parser.body_limit(boost::none);
    co_await read_message(peer->stream, peer->buffer, parser, true);
    HttpRequest request = head_of(*peer, parser.get());
    peer->stream.close_after(rules.patience);

    if (self->accept && beast::websocket::is_upgrade(parser.get())) {
        const auto refused = self->refuse_socket(request);
        if (refused)
            co_await say_last(*peer, *refused, rules.patience);
        else
            co_await open_socket(self, peer, parser.get(), std::move(request));
        co_return false;
    }

    peer->is_own = rules.is_own && rules.is_own(request);
    if (peer->is_own) peer->waited_for = NEVER;
    if (!co_await read_body(*peer, parser, peer->is_own ? rules.own_body : rules.body)) {
        const HttpAnswer too_long = refusal(413, "Слишком длинный запрос");
        co_await say_last(*peer, too_long, rules.patience);
        co_return false;
    }
    request.body = std::move(parser.get().body());
    peer->stream.close_never();
    const HttpAnswer answer = co_await ask(self, peer, std::move(request));
    if (self->stopped) co_return false;
    if (!parser.keep_alive() || answer.breaks_off) {
        co_await say_last(*peer, answer, rules.patience);
        co_return false;
    }
    peer->stream.close_after(rules.patience);
    const std::string text = text_of(answer, true);
    co_await peer->stream.write(text);
    peer->stream.close_after(rules.patience);
    peer->waited_for = clocks::steady();
    co_return true;
}

Work<> Server::Inside::answer_half(Self self, std::shared_ptr<Peer> peer) {
    peer->stream.close_never();
    const std::string text = co_await read_half(peer, self->rules.patience);
    auto words = text::split(std::string_view(text).substr(0, text.find("\r\n")), " ");
    words.resize(2);
    HttpRequest request{.method = words[0], .peer = peer->address};
    set_target(request, words[1]);
    const HttpAnswer answer = co_await ask(self, peer, std::move(request));
    if (!self->stopped) co_await say_last(*peer, answer, self->rules.patience);
}

/// Why a peer gets no WebSocket; nothing when it gets one.
std::optional<HttpAnswer> Server::Inside::refuse_socket(const HttpRequest& request) const {
    if (rules.refuses_socket)
        if (auto refused = rules.refuses_socket(request)) return refused;
    if (socket_places.use_count() > rules.sockets) return refusal(503, "Сервер занят");
    return {};
}

Work<> Server::Inside::open_socket(Self self, std::shared_ptr<Peer> peer, const BeastRequest& head,
                                   HttpRequest request) {
    peer->stream.close_never();
    peer->place.reset();
    self->peers.erase(peer.get());
    auto socket =
        co_await accept_socket(std::move(peer->stream), head, self->rules.socket, self->place_for_guest());
    if (socket && !self->stopped) self->accept(std::move(*socket), std::move(request));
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
    if (!peer->is_own) peer->waited_for = clocks::steady();
    co_return std::move(pending->answer);
}

Server::Server(Wire& wire, ServerRules rules, Answer answer, Accept accept)
    : inside_(
          std::make_shared<Inside>(wire.inside(), std::move(rules), std::move(answer), std::move(accept))) {
    wire.inside().start(Inside::listen(inside_));
}

Server::~Server() { inside_->stop(); }

int Server::port() const { return inside_->acceptor.local_endpoint().port(); }
