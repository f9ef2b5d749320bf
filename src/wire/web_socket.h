#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "wire/wire.h"

/// A text that goes to many without being copied.
using SharedText = std::shared_ptr<const std::string>;
using SharedTexts = std::vector<SharedText>;

/// Each message that waits counts with its bytes and a few more.
struct WebSocketLimits {
    /// Bytes of one message: a longer one ends its socket. When as many wait to be taken, what follows stays
    /// on its way, and holds up the peer alone.
    std::size_t inbound = std::size_t{1} << 20;
    /// The same until a server has admitted its peer (`WebSocket::admit`); 0: no less.
    std::size_t guest = 0;
    /// Bytes that may wait to be sent besides the longest message: that goes whole, and the rest behind it.
    std::size_t outbound = std::size_t{1} << 20;
    double handshake = 10;  ///< seconds for opening, and for closing
    double silence = 300;   ///< seconds without a sign of life, after which a peer is given up
};

/// One end of a WebSocket that carries texts. When it goes, it closes: what was sent before still goes out.
class WebSocket {
  public:
    enum class State : std::uint8_t { connecting, open, closed };

    /// Opens a socket to "ws://…" or "wss://…".
    WebSocket(Wire& wire, const std::string& url, WebSocketLimits limits = {});
    WebSocket(WebSocket&&) noexcept = default;
    WebSocket& operator=(WebSocket&&) noexcept;
    ~WebSocket();

    State state() const;

    /// False when the socket isn't open or too much waits already; the text is then dropped.
    bool send(std::string text);
    bool send(SharedText text);
    /// Pieces of one text, of which others may get some as well.
    bool send(SharedTexts pieces);
    /// Bytes that wait to be sent.
    std::size_t unsent() const;

    /// Waits until the peer has all that was sent before: it then answers a ping. False when the socket
    /// closes first; one whose peer lost the network seems open for minutes.
    Task<bool> arrived();

    /// The next message that has come, also after the end. Who serves many takes one from each in turns, so
    /// that nobody waits behind another's flood.
    std::optional<std::string> take();

    /// `co_await socket.news()` goes on when a message came or the state changed since it was called.
    auto news() { return news_moment().next(); }

    /// The peer has shown who it is: its server no longer hangs up on it for others (`ServerRules::guests`),
    /// and takes long messages from it.
    void admit();

    /// Says goodbye, and listens no more: a peer may go on talking until the state is `closed`, which is when
    /// it has answered or had its time.
    void close(int code = 1000, const std::string& reason = "");

    /// Closes at once, without a goodbye: what waits to be sent or taken is dropped. Tasks hear of it later.
    void hang_up();

    /// What the peer gave as its reason, or what went wrong; for the log.
    const std::string& end_reason() const;
    /// The code with which the peer closed; 0 when it gave none.
    int end_code() const;

    struct Inside;
    explicit WebSocket(std::shared_ptr<Inside> inside);

  private:
    Moment& news_moment();

    std::shared_ptr<Inside> inside_;
};
