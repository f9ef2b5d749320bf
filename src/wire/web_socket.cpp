/*
 * Carries text messages over WebSockets, with Beast doing the protocol on top of a `Stream`.
 * NetSocket::open() makes the connection for a client and accept_socket() for a server; both hand
 * over to start(), which spawns one coroutine that reads and one that writes. Two queues stand
 * between these and the program, and the bells wake a coroutine when its queue has changed, while
 * `news` wakes the program's tasks. Whichever side fails first calls end(), which makes the state
 * final and closes the stream, so that the other side stops as well. `WebSocket` is the handle of
 * the program: the coroutines may outlive it to send what still waits.
 */
#include "wire/web_socket.h"

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <charconv>
#include <deque>

#include "wire/carrier.h"
#include "wire/http_stream.h"

namespace websocket = beast::websocket;

constexpr std::size_t LONGEST_REASON = 123;      ///< bytes that fit into a closing frame
constexpr std::size_t LONGEST_FRAME = 64 << 10;  ///< longer messages go out in pieces
constexpr std::size_t KEPT_BUFFER = 16 << 10;    ///< what a socket holds on to after a long message
constexpr std::size_t OVERHEAD = 64;             ///< bytes that a message takes besides its own

// Both ends of a WebSocket say goodbye before its stream closes.
template <class Handler>
void async_teardown(beast::role_type role, Stream& stream, Handler&& handler) {
    static_cast<void>(role);
    stream.close();
    // Posted, not called here: the handler of an asynchronous operation must not run within the
    // call that starts it.
    asio::post(stream.get_executor(),
               beast::bind_front_handler(std::forward<Handler>(handler), error_code()));
}
// Beast calls this when one of its own timeouts, set in the constructor of `NetSocket`, has run
// out.
void beast_close_socket(Stream& stream) { stream.close(); }

std::size_t memory_of(const std::string& text) { return text.size() + OVERHEAD; }
std::size_t memory_of(const SharedTexts& pieces) {
    // The extra counts once for a message, not for each piece: pieces of 10 and 20 bytes take 94,
    // and a ping without pieces 64.
    std::size_t size = OVERHEAD;
    for (const SharedText& piece : pieces) size += piece->size();
    return size;
}

/// Messages that wait, and the memory that they take: empty ones need some, too.
template <class Text>
class Queue {
  public:
    void push(Text text) {
        // Measured before the move, which may leave `text` empty.
        bytes_ += memory_of(text);
        texts_.push_back(std::move(text));
    }
    Text pop() {
        Text text = std::move(texts_.front());
        texts_.pop_front();
        bytes_ -= memory_of(text);
        return text;
    }
    void clear() {
        texts_.clear();
        bytes_ = 0;
    }

    /// Whether no more than `limit` bytes would wait besides the longest message.
    bool has_room_for(const Text& text, std::size_t limit) const {
        const std::size_t all = bytes_ + memory_of(text);
        if (all <= limit) return true;
        // Takes all sizes with the overhead: at a limit of 1000, with 5000 and 300 waiting, a
        // message of 400 makes 5700. Without the longest that is 700, so it fits. A message that
        // would wait alone fits whatever its length.
        std::size_t longest = memory_of(text);
        for (const Text& other : texts_) longest = std::max(longest, memory_of(other));
        return all - longest <= limit;
    }

    bool empty() const { return texts_.empty(); }
    const Text& front() const { return texts_.front(); }
    std::size_t bytes() const { return bytes_; }

  private:
    std::deque<Text> texts_;
    std::size_t bytes_ = 0;
};

/// A connection over the network. Its own coroutines hold it until the last word is said, whoever else has
/// gone.
struct NetSocket : WebSocket::Inside {
    using Self = std::shared_ptr<NetSocket>;
    using State = WebSocket::State;

    NetSocket(Stream stream, const WebSocketLimits& limits);

    bool send(SharedTexts pieces) override;
    std::size_t unsent() const override { return to_send.bytes(); }
    Task<bool> arrived(std::shared_ptr<WebSocket::Inside> self) override;
    std::optional<std::string> take() override;
    void admit() override {
        if (place) place->of_guests.reset();
        take_at_most(limits.inbound);
    }
    void take_at_most(std::size_t bytes) {
        // The two limits change together: read() stops fetching when this much waits, and Beast
        // fails the read of a single message that is longer.
        inbound = bytes;
        socket.read_message_max(bytes);
    }
    void close(int code, const std::string& reason) override;
    void hang_up() override;
    void abandon() override { abandoned = true; }
    void end(const std::string& reason);

    static Work<> open(Self self, Wire::Inside& wire, std::string address);
    static void start(const Self& self);  ///< reads and writes from now on
    static Work<> read(Self self);
    static Work<> write(Self self);

    websocket::stream<Stream, false> socket;  // without compression
    WebSocketLimits limits;
    std::size_t inbound = 0;  ///< the limit that holds now
    Queue<std::string> received;
    Queue<SharedTexts> to_send;  ///< nothing stands for a ping
    // Asked for by arrived(), put on the wire by write(), and the highest number that came back.
    // Pings wait in the same queue as messages, so the nth one asked for is also the nth one sent.
    int pings = 0, pings_sent = 0, pings_answered = 0;
    Bell taken, wanted;  ///< rung when there is room to read, and something to write
    std::optional<websocket::close_reason> goodbye;  ///< to be said once everything is sent
    bool abandoned = false;
    std::shared_ptr<SocketPlace> place;  ///< among the connections of a server
};

NetSocket::NetSocket(Stream stream, const WebSocketLimits& limits)
    : socket(std::move(stream)), limits(limits), taken(socket.get_executor()), wanted(socket.get_executor()) {
    take_at_most(limits.inbound);
    socket.text(true);
    socket.write_buffer_bytes(LONGEST_FRAME);
    websocket::stream_base::timeout times{};
    times.handshake_timeout = in_seconds(limits.handshake);
    // With pings to keep the connection alive, Beast sends one after half of this time without a
    // sign from the peer, and gives up after the whole: at 300 seconds, the ping goes out after
    // 150.
    times.idle_timeout = in_seconds(limits.silence);
    times.keep_alive_pings = true;
    socket.set_option(times);
    // Pings that only ask for a sign of life are empty.
    socket.control_callback([this](websocket::frame_type kind, beast::string_view content) {
        // Stays 0 when the content is empty or no number, so that such a pong is passed over
        // below. Beast calls this only while a read is under way: as long as read() waits for
        // room, no pong is noticed.
        int number = 0;
        std::from_chars(content.data(), content.data() + content.size(), number);
        if (kind != websocket::frame_type::pong || number <= pings_answered) return;
        pings_answered = number;
        news.come();
    });
}

Work<> NetSocket::open(Self self, Wire::Inside& wire, std::string address) {
    // The stream's own deadline does nothing while a name is looked up.
    Timer hurry(wire.context, in_seconds(self->limits.handshake));
    hurry.async_wait([self](const error_code& stopped) {
        // When the connection was made in time, `hurry` goes with the coroutine and this handler
        // gets an error. Otherwise end() closes the stream, what was pending fails, and the second
        // end() below leaves the reason given here.
        if (!stopped && self->state == State::connecting) self->end("no connection in time");
    });
    std::string failure;
    try {
        const Url url = parse_url(address);
        co_await self->socket.next_layer().connect(url, wire);
        co_await self->socket.async_handshake(url.authority, url.target, use_work);
        start(self);
        co_return;
    } catch (const std::exception& error) {
        failure = reason_of(error);
    }
    self->end(failure);
}

void NetSocket::start(const Self& self) {
    // Closing the stream doesn't stop the lookup of a name, so a connection may still come about
    // after end(). It must not turn a closed socket into an open one.
    if (self->state == State::closed) return self->socket.next_layer().close();  // told to meanwhile
    self->state = State::open;
    asio::co_spawn(self->socket.get_executor(), read(self), asio::detached);
    asio::co_spawn(self->socket.get_executor(), write(self), asio::detached);
    self->news.come();
}

Work<> NetSocket::read(Self self) {
    std::string failure;
    beast::flat_buffer buffer;
    try {
        for (;;) {
            // Not fetching holds up the peer through TCP. The limit is checked before a message
            // comes, so one more may arrive on top of nearly `inbound` bytes. After abandon() or
            // close() there is no waiting: messages are dropped then, but reading must go on to
            // find the peer's closing frame.
            while (self->received.bytes() >= self->inbound && !self->abandoned && !self->goodbye)
                co_await self->taken.wait();
            co_await self->socket.async_read(buffer, use_work);
            std::string text(static_cast<const char*>(buffer.cdata().data()), buffer.size());
            buffer.clear();
            if (buffer.capacity() > KEPT_BUFFER) buffer.shrink_to_fit();
            if (self->abandoned || self->goodbye) continue;
            self->received.push(std::move(text));
            self->news.come();
        }
    } catch (const std::exception& error) {
        failure = reason_of(error);
    }
    const websocket::close_reason& reason = self->socket.reason();
    // Set before end(), which wakes those who will ask for it. The code is 0 when no closing frame
    // came, and the error of the read then serves as the reason.
    self->end_code = reason.code;
    self->end(reason.code ? reason.reason.c_str() : failure);
}

/// Sends one message in long frames: thousands of pieces would each take a call of the system.
static Work<> write_joined(websocket::stream<Stream, false>& socket, const SharedTexts& pieces) {
    // Pieces of 100000 and 40000 bytes go out as frames of 65536, 65536 and 8928 bytes. Only the
    // last carries the mark that ends the message; it is empty when the sum is a multiple of
    // 65536.
    std::string frame;
    for (const SharedText& piece : pieces)
        for (std::size_t at = 0; at < piece->size();) {
            const std::size_t size = std::min(piece->size() - at, LONGEST_FRAME - frame.size());
            frame.append(*piece, at, size);
            at += size;
            if (frame.size() < LONGEST_FRAME) continue;
            co_await socket.async_write_some(false, asio::buffer(frame), use_work);
            frame.clear();
        }
    co_await socket.async_write_some(true, asio::buffer(frame), use_work);
}

Work<> NetSocket::write(Self self) {
    std::string failure;
    try {
        while (self->state == State::open) {
            if (!self->to_send.empty()) {
                // This reference lasts through the suspensions below, because adding to the end of
                // a deque leaves its elements in place. Nothing but write() may remove from
                // `to_send`. The message is popped only after it went out, so unsent() counts it
                // until then.
                const SharedTexts& pieces = self->to_send.front();
                if (pieces.size() == 1) {
                    co_await self->socket.async_write(asio::buffer(*pieces.front()), use_work);
                } else if (!pieces.empty()) {
                    co_await write_joined(self->socket, pieces);
                } else {
                    const websocket::ping_data number(std::to_string(++self->pings_sent));
                    co_await self->socket.async_ping(number, use_work);
                }
                self->to_send.pop();
            } else if (self->goodbye) {
                co_await self->socket.async_close(*self->goodbye, use_work);
                // Leaves without end(): read() calls it once its own read has failed, and knows
                // the code and reason of the peer.
                co_return;
            } else {
                co_await self->wanted.wait();
            }
        }
    } catch (const std::exception& error) {
        failure = reason_of(error);
    }
    self->to_send.clear();
    self->end(failure);
}

bool NetSocket::send(SharedTexts pieces) {
    // Needs at least one piece, since an entry without pieces stands for a ping.
    if (state != State::open || goodbye || !to_send.has_room_for(pieces, limits.outbound)) return false;
    to_send.push(std::move(pieces));
    wanted.ring();
    return true;
}

Task<bool> NetSocket::arrived(std::shared_ptr<WebSocket::Inside> self) {
    // The ping passes the limit of send() by, and queues behind all that was sent before. One pong
    // answers for lower numbers, too, so several tasks may wait at once. `self` keeps the socket
    // alive while the task is suspended.
    const int number = ++pings;
    to_send.push({});
    wanted.ring();
    while (pings_answered < number && state != State::closed) co_await self->news.next();
    co_return pings_answered >= number;
}

std::optional<std::string> NetSocket::take() {
    if (received.empty()) return {};
    std::string text = received.pop();
    // read() may be waiting for the room that this has made.
    taken.ring();
    return text;
}

void NetSocket::close(int code, const std::string& reason) {
    if (state == State::closed || goodbye) return;
    if (state == State::connecting) return end("closed");
    // The first goodbye holds, and from here on send() refuses. A control frame carries 125 bytes,
    // of which the code takes 2: a reason of 200 bytes is cut to 123.
    goodbye.emplace(static_cast<websocket::close_code>(code), reason.substr(0, LONGEST_REASON));
    received.clear();
    // However much must still go out: a peer that takes nothing is given up.
    socket.next_layer().close_after(limits.silence);
    wanted.ring();
    taken.ring();
}

void NetSocket::hang_up() {
    // Sets the goodbye first, so that nothing more is queued in either direction. Closing the
    // stream then also cancels the deadline that close() has just started.
    close(1000, "");
    socket.next_layer().close();
}

void NetSocket::end(const std::string& reason) {
    if (state == State::closed) return;
    // Set before anybody is woken, and never changed again, so the first reason stands. What was
    // received stays for take().
    state = State::closed;
    end_reason = reason;
    place.reset();
    socket.next_layer().close();
    wanted.ring();
    taken.ring();
    news.come();
}

WebSocket::WebSocket(std::shared_ptr<Inside> inside) : inside_(std::move(inside)) {}

WebSocket::WebSocket(Wire& wire, const std::string& url, WebSocketLimits limits) {
    if (wire.inside().opens_socket) {
        inside_ = wire.inside().opens_socket(limits);
        return;
    }
    const auto socket = std::make_shared<NetSocket>(Stream(wire.inside().context), limits);
    // Returns before anything is connected. Even a malformed address isn't thrown here: it shows
    // as a closed socket with its end_reason().
    wire.inside().start(NetSocket::open(socket, wire.inside(), url));
    inside_ = socket;
}

WebSocket::~WebSocket() {
    if (!inside_) return;
    // Comes before close(), after which the coroutines alone hold the socket and finish sending. A
    // moved-from `WebSocket` has nothing to close.
    inside_->abandon();
    inside_->close(1000, "");
}

WebSocket& WebSocket::operator=(WebSocket&& other) noexcept {
    // The destructor of `old` says goodbye on the former socket; merely dropping the pointer would
    // leave its coroutines running with the connection open.
    const WebSocket old(std::exchange(inside_, std::move(other.inside_)));
    return *this;
}

WebSocket::State WebSocket::state() const { return inside_->state; }
bool WebSocket::send(std::string text) { return send(std::make_shared<const std::string>(std::move(text))); }
bool WebSocket::send(SharedText text) { return inside_->send({std::move(text)}); }
bool WebSocket::send(SharedTexts pieces) { return inside_->send(std::move(pieces)); }
std::size_t WebSocket::unsent() const { return inside_->unsent(); }
Task<bool> WebSocket::arrived() { return inside_->arrived(inside_); }
std::optional<std::string> WebSocket::take() { return inside_->take(); }
void WebSocket::admit() { inside_->admit(); }
void WebSocket::close(int code, const std::string& reason) { inside_->close(code, reason); }
void WebSocket::hang_up() { inside_->hang_up(); }
const std::string& WebSocket::end_reason() const { return inside_->end_reason; }
int WebSocket::end_code() const { return inside_->end_code; }
Moment& WebSocket::news_moment() { return inside_->news; }

Work<std::optional<WebSocket>> accept_socket(Stream stream, const BeastRequest& request,
                                             const WebSocketLimits& limits,
                                             std::shared_ptr<SocketPlace> place) {
    const auto inside = std::make_shared<NetSocket>(std::move(stream), limits);
    // A weak pointer, since the socket holds its place: a shared one would keep both alive in a
    // circle.
    place->hang_up = [socket = std::weak_ptr(inside)] {
        if (const auto open = socket.lock()) open->hang_up();
    };
    inside->place = std::move(place);
    // Must come before the handshake and start(), so that no message of a guest is read under the
    // larger limit.
    if (limits.guest > 0) inside->take_at_most(limits.guest);
    error_code failure;
    co_await inside->socket.async_accept(request, asio::redirect_error(use_work, failure));
    if (failure) co_return std::nullopt;
    NetSocket::start(inside);
    co_return WebSocket(inside);
}
