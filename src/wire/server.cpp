#include "wire/server.h"

#include <fmt/format.h>
#include <malloc.h>
#include <sys/resource.h>

#include <boost/beast/websocket/rfc6455.hpp>
#include <deque>
#include <stdexcept>
#include <vector>

#include "base/log.h"
#include "wire/peer.h"
#include "wire/shares.h"

namespace {

constexpr char TLS_BEGINS = 0x16;
constexpr int EXTRA = 200;    ///< connections beyond the limit, until it is known whether they are our own
constexpr int AT_ONCE = 100;  ///< new ones between two looks at the network

/// Each connection takes a file handle, and another for a file that it is sent. The system grants more of
/// them than a program has, but only on demand.
void ask_for_handles(int connections) {
    constexpr int OTHERS = 100;
    rlimit handles{};
    getrlimit(RLIMIT_NOFILE, &handles);
    const auto wanted = std::min(static_cast<rlim_t>(2 * connections + OTHERS), handles.rlim_max);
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

}  // namespace

struct Server::Inside {
    using Acceptor = asio::basic_socket_acceptor<asio::ip::tcp, asio::io_context::executor_type>;

    Wire::Inside& wire;
    ServerRules rules;
    Answer answer;
    Accept accept;
    Acceptor acceptor;
    std::optional<asio::ssl::context> tls;
    std::vector<Peer*> peers;
    std::shared_ptr<void> socket_places =
        std::make_shared<char>();                   ///< held by each WebSocket, to count them
    std::deque<std::weak_ptr<SocketPlace>> guests;  ///< the oldest first
    Shares of_peers, of_guests;
    Tasks tasks;  ///< the answers under way
    bool stopped = false;

    Inside(Wire::Inside& wire, ServerRules given, Answer answers, Accept accepts);
    void stop();
    int connections() const { return static_cast<int>(peers.size() + socket_places.use_count() - 1); }
    void hang_up(Peer& peer);
    bool drop_silent();
    bool make_room_for(Peer& extra);
    std::shared_ptr<SocketPlace> place_for_guest(const std::string& network);
    std::optional<HttpAnswer> refuse_socket(const HttpRequest& request) const;

    using Self = std::shared_ptr<Inside>;
    static Work<> listen(Self self);
    static void welcome(const Self& self, Tcp socket);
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
    acceptor.non_blocking(true);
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

void Server::Inside::hang_up(Peer& peer) {
    peer.stream.close();
    std::erase(peers, &peer);
}

/// Whoever says nothing must not shut out all others: the one that has kept us waiting the longest goes.
/// False when there is none.
bool Server::Inside::drop_silent() {
    const auto silent = std::ranges::min_element(peers, {}, &Peer::waited_for);
    if (silent == peers.end() || (*silent)->waited_for >= clocks::steady()) return false;
    hang_up(**silent);
    return true;
}

/// Somebody asks for something when all places are taken. Whoever says nothing gives way to him, and when all
/// wait for answers, one of the network that has most of them. False when his own has as many.
bool Server::Inside::make_room_for(Peer& extra) {
    Peer *silent = nullptr, *crowded = nullptr;
    double since = clocks::steady();
    long most = extra.share.use_count();
    for (Peer* const peer : peers) {
        if (peer->is_extra || peer->is_own) continue;
        if (peer->waited_for < since) silent = peer, since = peer->waited_for;
        if (peer->share.use_count() > most) crowded = peer, most = peer->share.use_count();
    }
    if (!silent && !crowded) return false;
    hang_up(silent ? *silent : *crowded);
    extra.is_extra = false;
    return true;
}

/// Whoever opens sockets and says nothing pushes out only others who have not said who they are, and his own
/// first.
std::shared_ptr<SocketPlace> Server::Inside::place_for_guest(const std::string& network) {
    const auto place = std::make_shared<SocketPlace>(SocketPlace{.counted = socket_places});
    if (rules.guests == 0) return place;
    place->of_guests = of_guests.take(network);
    guests.push_back(place);
    const auto limit = static_cast<std::size_t>(rules.guests);
    if (guests.size() <= limit) return place;
    const auto places = [](const std::weak_ptr<SocketPlace>& each) {
        const auto guest = each.lock();
        return guest ? guest->of_guests.use_count() : 0;
    };
    std::erase_if(guests, [&](const auto& each) { return places(each) == 0; });
    if (guests.size() <= limit) return place;

    const auto crowd = std::ranges::max_element(guests, {}, places)->lock()->of_guests;
    std::size_t some = 1 + limit / 100;  // to look at all of them for each one would take long
    std::erase_if(guests, [&](const auto& each) {
        const auto guest = each.lock();
        if (some == 0 || guest->of_guests != crowd) return false;
        --some;
        if (guest->hang_up) guest->hang_up();
        return true;
    });
    return place;
}

Work<> Server::Inside::listen(Self self) {
    while (!self->stopped) {
        error_code failure;
        co_await self->acceptor.async_wait(Acceptor::wait_read, asio::redirect_error(use_work, failure));
        // One at a time would wait behind everything that the others ask.
        for (int i = 0; i < AT_ONCE && !self->stopped && !failure; ++i) {
            Tcp socket(self->wire.context);
            self->acceptor.accept(socket, failure);
            if (!failure) welcome(self, std::move(socket));
        }
        if (self->stopped || !failure || failure == asio::error::would_block) continue;
        // Out of file handles, mostly: others must close first.
        logs::warning("no connection accepted: {}", failure.message());
        Timer pause(self->wire.context, in_seconds(0.1));
        co_await pause.async_wait(use_work);
    }
}

void Server::Inside::welcome(const Self& self, Tcp socket) {
    error_code failure;
    const auto from = socket.remote_endpoint(failure);
    if (failure) return;
    const int limit = self->rules.connections;
    if (self->connections() >= limit + EXTRA && !self->drop_silent()) return;
    const bool is_extra = self->connections() >= limit;
    socket.set_option(asio::ip::tcp::no_delay(true), failure);
    const auto peer = std::make_shared<Peer>(std::move(socket), from.address().to_string(), is_extra);
    self->peers.push_back(peer.get());
    self->wire.start(serve(self, peer));
}

Work<> Server::Inside::serve(Self self, std::shared_ptr<Peer> peer) {
    try {
        co_await answer_all(self, peer);
    } catch (const std::exception& error) {
        logs::debug("a connection from {} ended: {}", peer->address, reason_of(error));
    }
    std::erase(self->peers, peer.get());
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
        try {
            for (bool goes_on = true; goes_on;) goes_on = co_await answer_next(self, peer);
            co_return;
        } catch (const boost::system::system_error& error) {
            if (!is_broken_http(error.code())) throw;
        }
        const HttpAnswer broken = refusal(400, "Это не запрос");
        co_await peer->write_last(broken, self->rules.patience);
    }
}

/// False when this was the last request.
Work<bool> Server::Inside::answer_next(Self self, std::shared_ptr<Peer> peer) {
    const ServerRules& rules = self->rules;
    RequestParser parser;
    HttpRequest request = co_await peer->read_head(parser, rules.patience);
    peer->is_own = rules.is_own && rules.is_own(request);
    peer->share = self->of_peers.take(request.peer);
    if (peer->is_extra && !peer->is_own && !self->make_room_for(*peer)) {
        const HttpAnswer full = refusal(503, "Сервер занят. Попробуйте чуть позже");
        co_await peer->write_last(full, rules.patience);
        co_return false;
    }

    if (self->accept && beast::websocket::is_upgrade(parser.get())) {
        const auto refused = self->refuse_socket(request);
        if (refused)
            co_await peer->write_last(*refused, rules.patience);
        else
            co_await open_socket(self, peer, parser.get(), std::move(request));
        co_return false;
    }

    if (peer->is_own) peer->waited_for = Peer::NEVER;
    if (!co_await peer->read_body(parser, peer->is_own ? rules.own_body : rules.body)) {
        const HttpAnswer too_long = refusal(413, "Слишком длинный запрос");
        co_await peer->write_last(too_long, rules.patience);
        co_return false;
    }
    request.body = std::move(parser.get().body());
    peer->stream.close_never();
    const HttpAnswer answer = co_await ask(self, peer, std::move(request));
    if (self->stopped) co_return false;
    if (!parser.keep_alive() || answer.breaks_off) {
        co_await peer->write_last(answer, rules.patience);
        co_return false;
    }
    co_await peer->write(answer, true, rules.patience);
    peer->stream.close_after(rules.patience);
    peer->waited_for = clocks::steady();
    co_return true;
}

Work<> Server::Inside::answer_half(Self self, std::shared_ptr<Peer> peer) {
    peer->stream.close_never();
    HttpRequest request = co_await peer->read_half(self->rules.patience);
    const HttpAnswer answer = co_await ask(self, peer, std::move(request));
    if (!self->stopped) co_await peer->write_last(answer, self->rules.patience);
}

/// Why a peer gets no WebSocket; nothing when it gets one.
std::optional<HttpAnswer> Server::Inside::refuse_socket(const HttpRequest& request) const {
    if (rules.refuses_socket)
        if (auto refused = rules.refuses_socket(request)) return refused;
    if (socket_places.use_count() > rules.sockets) return refusal(503, "Сервер занят. Попробуйте чуть позже");
    return {};
}

Work<> Server::Inside::open_socket(Self self, std::shared_ptr<Peer> peer, const BeastRequest& head,
                                   HttpRequest request) {
    peer->stream.close_never();
    std::erase(self->peers, peer.get());
    auto place = self->place_for_guest(request.peer);
    auto socket = co_await accept_socket(std::move(peer->stream), head, self->rules.socket, std::move(place));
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
            to->answer = refusal(503, "Ошибка сервера");
        }
        to->done = true;
        asking->answered.ring();
    };
    self->tasks.add(wait_for_answer(self, peer, pending, std::move(request)));
    peer->waited_for = Peer::NEVER;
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
