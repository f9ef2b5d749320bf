#pragma once

// Only for the .cpp files of this room: the headers of Asio are slow.

#include <boost/asio/any_completion_handler.hpp>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/container/static_vector.hpp>
#include <boost/system/system_error.hpp>
#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "wire/web_socket.h"

// GCC 12 takes Asio's own operator delete for coroutines for a foreign one.
#pragma GCC diagnostic ignored "-Wmismatched-new-delete"

namespace asio = boost::asio;
using boost::system::error_code;

/// A connection's own coroutine. It lives until its last operation has ended, whoever else has gone; closing
/// its stream ends it.
template <class T = void>
using Work = asio::awaitable<T, asio::io_context::executor_type>;
inline constexpr asio::use_awaitable_t<asio::io_context::executor_type> use_work;

using Tcp = asio::basic_stream_socket<asio::ip::tcp, asio::io_context::executor_type>;
using Timer =
    asio::basic_waitable_timer<std::chrono::steady_clock, asio::wait_traits<std::chrono::steady_clock>,
                               asio::io_context::executor_type>;

inline std::chrono::nanoseconds in_seconds(double seconds) {
    return std::chrono::nanoseconds(static_cast<std::int64_t>(seconds * 1e9));
}

/// What went wrong, for the log: without the place in Asio's own source that its errors name.
std::string reason_of(const std::exception& error);

/// The parts of "https://host:port/path?query", whose port may be missing.
struct Url {
    bool secure = false;
    std::string host, port, target;
    std::string authority;  ///< host and port as they stood
};

/// Throws `std::invalid_argument` when it is none.
Url parse_url(std::string_view text);

/// A TCP connection that may speak TLS. Handlers lose their types on the way in, so that whatever is built on
/// top compiles fast.
class Stream {
  public:
    using executor_type = asio::io_context::executor_type;
    using Done = asio::any_completion_handler<void(error_code, std::size_t)>;

    explicit Stream(asio::io_context& context);
    explicit Stream(Tcp accepted);
    Stream(Stream&&) noexcept = default;
    Stream& operator=(Stream&& other) noexcept {
        plain_.swap(other.plain_);
        secure_.swap(other.secure_);
        deadline_.swap(other.deadline_);
        std::swap(traffic_, other.traffic_);
        return *this;
    }

    executor_type get_executor() { return plain().get_executor(); }

    /// Connects to a server, and speaks TLS where the address asks for it.
    Work<> connect(const Url& url, Wire::Inside& wire);
    /// Takes over a client's TLS, of which `begun` has come already.
    Work<> accept_tls(asio::ssl::context& tls, std::string begun);

    /// Reads what has come, at most `size` bytes. Answers 0 at the end.
    Work<std::size_t> read(char* to, std::size_t size);
    Work<> write(std::string_view bytes);

    void close();
    /// Says that nothing more will be written. The peer may go on.
    void end_writing();
    /// Ends what is being read or written, and leaves the connection open.
    void interrupt();
    /// Closes the connection after some time unless told otherwise.
    void close_after(double seconds);
    void close_never() { deadline_->cancel(); }

    // What the WebSocket of Beast asks of a stream.

    template <class Buffers, class Token>
    auto async_read_some(const Buffers& buffers, Token&& token) {
        return asio::async_initiate<Token, void(error_code, std::size_t)>(
            [this](auto handler, const asio::mutable_buffer& to) { read_some(to, Done(std::move(handler))); },
            token, first_of<asio::mutable_buffer>(buffers));
    }
    template <class Buffers, class Token>
    auto async_write_some(const Buffers& buffers, Token&& token) {
        Pieces pieces;
        for (auto at = asio::buffer_sequence_begin(buffers);
             at != asio::buffer_sequence_end(buffers) && pieces.size() < pieces.capacity(); ++at)
            pieces.push_back(*at);
        return asio::async_initiate<Token, void(error_code, std::size_t)>(
            [this](auto handler, const Pieces& from) { write_some(from, Done(std::move(handler))); }, token,
            pieces);
    }

  private:
    using Pieces = boost::container::static_vector<asio::const_buffer, 4>;
    using Secure = asio::ssl::stream<Tcp&>;

    template <class Buffer, class Buffers>
    static Buffer first_of(const Buffers& buffers) {
        for (auto at = asio::buffer_sequence_begin(buffers); at != asio::buffer_sequence_end(buffers); ++at)
            if (Buffer(*at).size() > 0) return *at;
        return {};
    }

    Tcp& plain() { return *plain_; }
    void read_some(const asio::mutable_buffer& to, Done done);
    void write_some(const Pieces& from, Done done);

    // Where they stand stays the same when the stream moves.
    std::shared_ptr<Tcp> plain_;  // a late deadline may look for it
    std::unique_ptr<Secure> secure_;
    std::unique_ptr<Timer> deadline_;
    Wire::Traffic* traffic_ = nullptr;  ///< of those to servers
};

/// Where a connection's own coroutine waits for a word from the rest of the program. It looks at what it
/// waits for before and after: nothing can come in between.
class Bell {
  public:
    explicit Bell(const asio::io_context::executor_type& executor) : timer_(executor) {}

    void ring() { timer_.cancel(); }

    Work<> wait() {
        timer_.expires_at(std::chrono::steady_clock::time_point::max());
        error_code ignored;
        co_await timer_.async_wait(asio::redirect_error(use_work, ignored));
    }

  private:
    Timer timer_;
};

struct Wire::Inside {
    Traffic traffic;
    asio::io_context context{1};
    std::unique_ptr<asio::ssl::context> client_tls;  ///< see `trusted`

    /// Open connections that wait for another request, under "https://host:port".
    struct Kept {
        std::string origin;
        Stream stream;
    };
    std::vector<Kept> kept;

    std::deque<std::shared_ptr<Moment>> line;  ///< see `Wire::turn`
    void give_turns();

    /// What is to be done at which time of the steady clock.
    std::multimap<double, std::function<void()>> later;
    void do_due();

    /// Opens WebSockets on another way than over the network.
    std::function<std::shared_ptr<WebSocket::Inside>(const WebSocketLimits&)> opens_socket;

    /// What TLS servers must show. Made when it is first needed: reading what the system believes takes time.
    asio::ssl::context& trusted();

    void start(Work<> work) { asio::co_spawn(context, std::move(work), asio::detached); }
};
