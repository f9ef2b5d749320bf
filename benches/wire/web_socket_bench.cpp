/*
 * Measures messages over WebSockets in both directions beside the same bytes over a plain TCP
 * connection, and the opening of a socket. Both ends live in one process on one Wire, so the loops
 * have to call its wait() to let them get on. carry_megabyte() derives the number of messages from
 * their size and leaves the moving to a function: carry() for the sockets, a loop of send and recv
 * for the plain connection.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <string>
#include <vector>

#include "tests/wire/raw_peer.h"
#include "wire/server.h"

namespace {

// Room for whatever is under way: 1000 messages of 1 KB are about 1 MB, and of the longest there
// is just one.
constexpr WebSocketLimits ROOMY{.inbound = 16 << 20, .outbound = 16 << 20};
constexpr int AT_ONCE = 1000;           ///< messages under way
// 66560, a little more than the 65535 up to which a frame's length fits into two bytes.
constexpr std::size_t LONG = 65 << 10;  ///< bytes of a long message

void sizes(benchmark::internal::Benchmark* measurement) {
    measurement->Unit(benchmark::kMillisecond)->Arg(10)->Arg(1 << 10)->Arg(LONG)->Arg(1 << 20);
}

/// A server and a client that has opened a socket to it.
struct Line {
    // The order matters: the server is built with the wire, its handler fills the accepted
    // sockets, and the client needs all of these to open. A Line must stay where it is, since the
    // handler holds its address.
    Wire wire;
    std::vector<WebSocket> accepted;
    Server server{wire, {.socket = ROOMY}, {}, [this](WebSocket socket, const HttpRequest&) {
                      accepted.push_back(std::move(socket));
                  }};
    WebSocket client = open();

    WebSocket open() {
        WebSocket socket(wire, "ws://127.0.0.1:" + std::to_string(server.port()) + "/", ROOMY);
        // Both ends have to be ready, and the count tells this socket's acceptance from that of
        // earlier ones.
        const std::size_t before = accepted.size();
        while (socket.state() != WebSocket::State::open || accepted.size() == before) wire.wait(1);
        return socket;
    }
};

/// A megabyte in messages of one size, but no more than ten thousand, which `carry` brings to the other side.
template <class Carry>
void carry_megabyte(benchmark::State& state, Carry carry) {
    const std::string text(static_cast<std::size_t>(state.range(0)), 'x');
    // 10 bytes would make 104857 messages and are cut to 10,000; 1 KB makes 1024, a long message
    // 15, and 1 MB one.
    const int count = std::clamp((1 << 20) / static_cast<int>(text.size()), 1, 10'000);
    for (auto _ : state)
        if (!carry(text, count)) return state.SkipWithError("not carried");
    if (text.size() >= LONG) state.SetLabel("<=1.5ms");
}

bool carry(Wire& wire, WebSocket& from, WebSocket& to, const std::string& text, int count) {
    // Sends until 1000 messages are ahead of those heard, then lets the wire work and empties the
    // receiver. This keeps the queue short however many there are, and it is done when all are
    // heard, not when all are sent.
    for (int sent = 0, heard = 0; heard < count;) {
        for (; sent < count && sent < heard + AT_ONCE; ++sent)
            if (!from.send(text)) return false;
        wire.wait(1);
        while (to.take()) ++heard;
    }
    return true;
}

void messages_to_client(benchmark::State& state) {
    Line line;
    carry_megabyte(state, [&](const std::string& text, int count) {
        return carry(line.wire, line.accepted[0], line.client, text, count);
    });
}
void messages_to_server(benchmark::State& state) {
    Line line;
    carry_megabyte(state, [&](const std::string& text, int count) {
        return carry(line.wire, line.client, line.accepted[0], text, count);
    });
}

// The same bytes, one message after the other, through a plain connection.
void plain_messages(benchmark::State& state) {
    const int listener = ::socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    // The port stays zero, so the system picks a free one, and getsockname() writes it back into
    // the address.
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* const any = reinterpret_cast<sockaddr*>(&address);
    if (::bind(listener, any, size) || ::listen(listener, 1) || ::getsockname(listener, any, &size))
        return state.SkipWithError("no port");
    // A listening socket completes connections by itself, so one thread can connect first and
    // accept afterwards.
    RawPeer from(ntohs(address.sin_port));
    const int to = ::accept(listener, nullptr, nullptr);
    std::string heard(1 << 20, '\0');
    carry_megabyte(state, [&](const std::string& text, int count) {
        for (int i = 0; i < count; ++i)
            for (std::size_t sent = 0, taken = 0; taken < text.size();) {
                // A long text may pass in pieces: each turn sends what is left and takes what has
                // come, until the whole message is through.
                sent += static_cast<std::size_t>(from.send(std::string_view(text).substr(sent)));
                taken += static_cast<std::size_t>(::recv(to, heard.data(), heard.size(), 0));
            }
        return true;
    });
    ::close(to);
    ::close(listener);
}
void messages_to_client_baseline(benchmark::State& state) { plain_messages(state); }
void messages_to_server_baseline(benchmark::State& state) { plain_messages(state); }

void sockets_opened(benchmark::State& state) {
    Line line;
    for (auto _ : state) {
        { const WebSocket socket = line.open(); }
        while (line.accepted.back().state() != WebSocket::State::closed) line.wire.wait(1);
        // Leaves only the end of the line's own client, so that back() is the newest socket in the
        // next round.
        line.accepted.pop_back();
    }
}

}  // namespace

BENCHMARK(messages_to_client)->Apply(sizes);
BENCHMARK(messages_to_client_baseline)->Apply(sizes);
BENCHMARK(messages_to_server)->Apply(sizes);
BENCHMARK(messages_to_server_baseline)->Apply(sizes);
BENCHMARK(sockets_opened)->Unit(benchmark::kMicrosecond);
