#include "wire/web_socket.h"

#include <gtest/gtest.h>

#include <vector>

#include "raw_peer.h"
#include "running.h"
#include "wire/server.h"

namespace {

/// A server with the ends that it has accepted.
struct Line {
    Wire wire;
    std::vector<WebSocket> accepted;
    std::string query;
    Server server;

    explicit Line(ServerRules rules = {})
        : server(wire, std::move(rules), {}, [this](WebSocket socket, HttpRequest request) {
              accepted.push_back(std::move(socket));
              query = request.query;
          }) {}

    WebSocket open(WebSocketLimits limits = {}) {
        WebSocket socket(wire, "ws://127.0.0.1:" + std::to_string(server.port()) + "/ws?a=b", limits);
        EXPECT_EQ(socket.state(), WebSocket::State::connecting);
        const std::size_t before = accepted.size();
        run_until(wire, [&] { return socket.state() == WebSocket::State::open && accepted.size() > before; });
        return socket;
    }

    std::string next(WebSocket& socket) {
        std::optional<std::string> text;
        run_until(wire, [&] { return (text = socket.take()) || socket.state() == WebSocket::State::closed; });
        return text.value_or("closed");
    }

    void until_closed(const WebSocket& socket) {
        run_until(wire, [&] { return socket.state() == WebSocket::State::closed; });
    }
};

const std::string HANDSHAKE =
    "GET / HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
    "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";

/// A short frame as clients send it, masked with zeros.
std::string frame(int first_byte, const std::string& content) {
    return std::string{static_cast<char>(first_byte), static_cast<char>(0x80 | content.size()), 0, 0, 0, 0} +
           content;
}
/// A peer with an open socket, which it uses as it likes.
struct RawSocket : RawPeer {
    explicit RawSocket(Line& line) : RawPeer(line.server.port()) {
        const std::size_t before = line.accepted.size();
        send(HANDSHAKE);
        run_until(line.wire, [&] { return listen() && line.accepted.size() > before; });
    }
};

constexpr int TEXT = 0x81, BEGINNING = 0x01, MORE = 0x00;  ///< first bytes

}  // namespace

TEST(WebSocket, carries_texts_both_ways_in_their_order) {
    Line line;
    WebSocket client = line.open();
    EXPECT_EQ(line.query, "a=b");
    const std::string long_text(900'000, 'x');
    EXPECT_TRUE(client.send("раз"));
    EXPECT_TRUE(client.send(long_text));
    EXPECT_TRUE(line.accepted[0].send("два"));
    EXPECT_EQ(line.next(line.accepted[0]), "раз");
    EXPECT_EQ(line.next(line.accepted[0]), long_text);
    EXPECT_EQ(line.next(client), "два");
    const auto piece = std::make_shared<const std::string>(400'000, 'y');
    EXPECT_TRUE(line.accepted[0].send({piece, std::make_shared<const std::string>("и"), piece}));
    EXPECT_EQ(line.next(client), *piece + "и" + *piece);
    EXPECT_EQ(client.unsent(), 0u);
}

TEST(WebSocket, tells_the_other_side_how_it_ended) {
    Line line;
    WebSocket client = line.open();
    line.accepted[0].send("last words");
    line.accepted[0].close(4001, "другое устройство");
    EXPECT_FALSE(line.accepted[0].send("too late"));
    line.until_closed(client);
    EXPECT_EQ(client.end_code(), 4001);
    EXPECT_EQ(client.end_reason(), "другое устройство");
    EXPECT_EQ(client.take(), "last words");
    EXPECT_FALSE(client.send("to nobody"));
    line.until_closed(line.accepted[0]);
}

TEST(WebSocket, says_goodbye_when_it_goes) {
    Line line;
    {
        WebSocket client = line.open();
        client.send("and goes");
    }
    EXPECT_EQ(line.next(line.accepted[0]), "and goes");
    line.until_closed(line.accepted[0]);
    EXPECT_EQ(line.accepted[0].end_code(), 1000);
}

TEST(WebSocket, wakes_a_task_for_news) {
    Line line;
    WebSocket client = line.open();
    const auto listen = [&]() -> Task<std::string> {
        std::string heard;
        for (;;) {
            while (const auto text = client.take()) heard += *text;
            if (client.state() == WebSocket::State::closed) break;
            co_await client.news();
        }
        co_return heard;
    };
    Task<std::string> task = listen();
    line.accepted[0].send("a");
    line.accepted[0].send("b");
    line.accepted.clear();
    EXPECT_EQ(run(line.wire, std::move(task)), "ab");
}

TEST(WebSocket, keeps_to_its_limits) {
    Line line({.socket = {.inbound = 1000}});
    WebSocket client = line.open({.outbound = 5000});

    // Messages that nobody takes hold up the sender, not the memory.
    const std::string text(900, 'x');
    int sent = 0;
    for (int i = 0; i < 20'000 && client.send(text); ++i, ++sent)
        for (int turn = 0; turn < 20 && client.unsent() > 0; ++turn) line.wire.poll();
    EXPECT_LT(sent, 20'000);
    for (int i = 0; i < sent; ++i) ASSERT_EQ(line.next(line.accepted[0]).size(), text.size());

    client.send(std::string(1001, 'x'));
    line.until_closed(client);
    EXPECT_EQ(client.end_code(), 1009);
}

TEST(WebSocket, sends_a_long_message_whole_and_the_rest_behind_it) {
    Line line({.socket = {.outbound = 100'000}});
    WebSocket client = line.open({.inbound = 10 << 20});
    WebSocket& server = line.accepted[0];
    const std::string world(4'400'000, 'w'), state(40'000, 's');
    EXPECT_TRUE(server.send("first"));
    EXPECT_TRUE(server.send(world));
    EXPECT_FALSE(server.send(world)) << "one at a time";
    EXPECT_TRUE(server.send(state));
    EXPECT_TRUE(server.send(state));
    EXPECT_FALSE(server.send(state)) << "more than may wait";
    for (const std::string& text : {std::string("first"), world, state, state})
        EXPECT_TRUE(line.next(client) == text);
    EXPECT_TRUE(server.send(world));
}

TEST(WebSocket, sends_one_text_to_many_without_copies) {
    Line line;
    std::vector<WebSocket> clients;
    for (int i = 0; i < 3; ++i) clients.push_back(line.open());
    const auto text = std::make_shared<const std::string>("to all");
    for (WebSocket& socket : line.accepted) EXPECT_TRUE(socket.send(text));
    EXPECT_EQ(text.use_count(), 4);
    for (WebSocket& client : clients) EXPECT_EQ(line.next(client), "to all");
    run_until(line.wire, [&] { return text.use_count() == 1; });
}

TEST(WebSocket, knows_when_everything_has_arrived) {
    Line line;
    WebSocket client = line.open();
    line.accepted[0].send("a");
    EXPECT_TRUE(run(line.wire, line.accepted[0].arrived()));
    EXPECT_EQ(client.take(), "a");

    RawSocket phone(line);  // which lost the network
    line.accepted[1].send("b");
    Task<bool> arrived = line.accepted[1].arrived();
    run(line.wire, line.wire.pause(0.05));
    EXPECT_FALSE(arrived.done());
    line.accepted[1].hang_up();
    EXPECT_FALSE(run(line.wire, std::move(arrived)));
}

TEST(WebSocket, silent_guests_push_out_each_other_alone) {
    Line line({.guests = 2});
    WebSocket player = line.open();
    line.accepted[0].admit();
    std::vector<WebSocket> silent;
    for (int i = 0; i < 4; ++i) silent.push_back(line.open());
    line.until_closed(silent[0]);
    line.until_closed(silent[1]);
    run(line.wire, line.wire.pause(0.05));
    for (WebSocket* const open : {&player, &silent[2], &silent[3]})
        EXPECT_EQ(open->state(), WebSocket::State::open);
}

TEST(WebSocket, a_crowd_of_guests_pushes_out_nobody_elsewhere) {
    Line line({.guests = 3});
    const auto come = [&](const std::string& from) {
        auto guest = std::make_unique<RawPeer>(line.server.port());
        const std::size_t before = line.accepted.size();
        guest->send(HANDSHAKE.substr(0, HANDSHAKE.size() - 2) + "X-Forwarded-For: " + from + "\r\n\r\n");
        run_until(line.wire, [&] { return guest->listen() && line.accepted.size() > before; });
        return guest;
    };
    const auto honest = come("2001:db8:1:2a00::1");
    std::vector<std::unique_ptr<RawPeer>> crowd;
    for (int i = 0; i < 6; ++i) crowd.push_back(come("2001:db8:1:" + std::to_string(i) + "::1"));
    run_until(line.wire, [&] { return !crowd[3]->listen(); });
    for (const auto& open : {&honest, &std::as_const(crowd[4]), &std::as_const(crowd[5])})
        EXPECT_TRUE((*open)->listen());
}

TEST(WebSocket, counts_empty_messages_too) {
    Line line({.socket = {.inbound = 1000}});
    RawSocket peer(line);
    std::string flood;
    for (int i = 0; i < 10'000; ++i) flood += frame(TEXT, "");
    peer.send(flood);
    run(line.wire, line.wire.pause(0.05));
    int waiting = 0;
    while (line.accepted[0].take()) ++waiting;
    EXPECT_GT(waiting, 0);
    EXPECT_LT(waiting, 100);

    WebSocket client = line.open({.outbound = 1000});
    int sent = 0;
    while (sent < 100 && client.send("")) ++sent;
    EXPECT_LT(sent, 100);
}

TEST(WebSocket, drops_what_waits_when_it_hangs_up) {
    Line line;
    WebSocket client = line.open();
    client.send("heard");
    EXPECT_EQ(line.next(line.accepted[0]), "heard");
    line.accepted[0].send("not sent yet");
    line.accepted[0].hang_up();
    EXPECT_EQ(line.next(client), "closed");
    line.until_closed(line.accepted[0]);
    EXPECT_EQ(line.accepted[0].unsent(), 0u);
}

TEST(WebSocket, leaves_connections_for_requests) {
    Wire wire;
    std::vector<WebSocket> accepted;
    const auto refuses = [](const HttpRequest& head) {
        return head.query == "token" ? std::nullopt : std::optional(HttpAnswer{401, "who?"});
    };
    const Server server(
        wire, {.connections = 3, .sockets = 2, .refuses_socket = refuses},
        [](HttpRequest) -> Task<HttpAnswer> { co_return HttpAnswer{}; },
        [&](WebSocket socket, const HttpRequest&) { accepted.push_back(std::move(socket)); });
    const auto upgrade = [&](const std::string& target) {
        RawPeer peer(server.port());
        peer.send("GET " + target + HANDSHAKE.substr(5));
        run_until(wire, [&] { return !peer.listen() || !peer.received.empty(); });
        return peer.received.substr(9, 3);
    };
    EXPECT_EQ(upgrade("/"), "401");
    EXPECT_TRUE(accepted.empty());

    const std::string address = "127.0.0.1:" + std::to_string(server.port()) + "/?token";
    const WebSocket first(wire, "ws://" + address), second(wire, "ws://" + address);
    run_until(wire, [&] { return accepted.size() == 2; });
    EXPECT_EQ(upgrade("/?token"), "503");
    EXPECT_EQ(run(wire, http::send(wire, {.url = "http://" + address})).status, 200);
}

TEST(WebSocket, counts_among_the_connections_of_its_server) {
    Line line({.connections = 1});
    std::optional<WebSocket> client = line.open();
    const std::string url = "ws://127.0.0.1:" + std::to_string(line.server.port()) + "/";
    WebSocket second(line.wire, url);
    line.until_closed(second);
    client.reset();
    line.until_closed(line.accepted[0]);
    WebSocket third(line.wire, url);
    run_until(line.wire, [&] { return third.state() == WebSocket::State::open; });
}

TEST(WebSocket, gives_up_a_silent_peer) {
    Line line({.socket = {.handshake = 0.1, .silence = 0.1}});
    RawSocket peer(line);
    run_until(line.wire, [&] { return !peer.listen(); });
    ASSERT_EQ(line.accepted.size(), 1u);
    line.until_closed(line.accepted[0]);

    Moment never;
    const Server mute(line.wire, {}, [&](HttpRequest) -> Task<HttpAnswer> {
        co_await never.next();
        co_return HttpAnswer{};
    });
    const std::string url = "ws://127.0.0.1:" + std::to_string(mute.port()) + "/";
    WebSocket waiting(line.wire, url, {.handshake = 0.1});
    line.until_closed(waiting);
    EXPECT_EQ(waiting.end_reason(), "no connection in time");

    WebSocket nowhere(line.wire, "ws://127.0.0.1:1/");
    line.until_closed(nowhere);
    EXPECT_NE(nowhere.end_reason(), "");
}

TEST(WebSocket, a_hostile_peer_costs_one_connection) {
    using namespace std::string_literals;
    Line line({.socket = {.inbound = 1000, .handshake = 0.2}});
    const struct {
        const char* name;
        std::string first, then;
    } cases[] = {
        {"no mask", "\x81\x01x"s, ""},
        {"bits without a meaning", frame(0xF1, "x"), ""},
        {"a frame of 2^62 bytes", "\x81\xFF\x40\0\0\0\0\0\0\0\0\0\0\0"s, ""},
        {"a far too long message", "\x81\xFF\0\0\0\0\x01\0\0\0\0\0\0\0"s, std::string(65536, '\0')},
        {"a message without end", frame(BEGINNING, "x"), frame(MORE, std::string(100, 'x'))},
        {"the end of no message", frame(MORE, "x"), ""},
        {"a text that is none", frame(TEXT, "\xFF\xFF"), ""},
    };
    for (const auto& hostile : cases) {
        SCOPED_TRACE(hostile.name);
        RawSocket peer(line);
        peer.send(hostile.first);
        run_until(line.wire, [&] {
            if (!hostile.then.empty()) peer.send(hostile.then);
            return !peer.listen();
        });
        ASSERT_FALSE(line.accepted.empty());
        line.until_closed(line.accepted.back());
        EXPECT_FALSE(line.accepted.back().take());
    }
}

TEST(WebSocket, hears_nothing_after_its_goodbye) {
    Line line;
    RawSocket peer(line);
    WebSocket& socket = line.accepted.at(0);
    peer.send(frame(TEXT, "before"));
    EXPECT_EQ(line.next(socket), "before");
    peer.send(frame(TEXT, "at the same time"));
    run(line.wire, line.wire.pause(0.05));
    socket.close();
    peer.send(frame(TEXT, "after"));
    run(line.wire, line.wire.pause(0.05));
    EXPECT_FALSE(socket.take());
}

TEST(WebSocket, leaves_its_place_to_others_when_it_is_dropped_at_once) {
    Wire wire;
    Server server(wire, {.sockets = 10, .guests = 5}, {}, [](const WebSocket&, const HttpRequest&) {});
    for (int i = 0; i < 50; ++i) {
        WebSocket socket(wire, "ws://127.0.0.1:" + std::to_string(server.port()));
        run_until(wire, [&] { return socket.state() == WebSocket::State::closed; });
        ASSERT_EQ(socket.end_code(), 1000) << i << ": " << socket.end_reason();
    }
}
