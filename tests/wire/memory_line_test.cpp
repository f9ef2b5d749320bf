#include "wire/memory_line.h"

#include <gtest/gtest.h>

#include "tests/base/own_time.h"

namespace {

/// A client and a server within the test, whose time it moves.
struct Shore {
    const OwnTime time{100};
    Wire wire;
    std::optional<WebSocket> server;
    double delay = 1, width = 0;
    MemoryLine line{wire,
                    {.accept = [this](WebSocket socket) { server.emplace(std::move(socket)); },
                     .delay = [this] { return delay; },
                     .heard = {},
                     .width = width}};

    void wait(double seconds) {
        time.pass(seconds);
        wire.poll();
    }
    WebSocket open(WebSocketLimits limits = {}) {
        WebSocket client(wire, "ws://nowhere/", limits);
        wait(1);
        wait(1);
        EXPECT_EQ(client.state(), WebSocket::State::open);
        return client;
    }
};

TEST(MemoryLine, carries_messages_in_their_order_and_time) {
    Shore shore;
    WebSocket client = shore.open();
    shore.delay = 5;
    EXPECT_TRUE(client.send("one"));
    shore.delay = 1;
    EXPECT_TRUE(client.send("two"));
    const Task<bool> arrived = client.arrived();
    shore.wait(4.9);
    EXPECT_FALSE(shore.server->take());
    shore.wait(0.1);
    EXPECT_EQ(shore.server->take(), "one");
    EXPECT_EQ(shore.server->take(), "two");
    shore.wait(1);
    EXPECT_TRUE(arrived.done());

    shore.server->send("last words");
    shore.server->close(4001, "enough");
    shore.wait(1);
    EXPECT_EQ(client.take(), "last words");
    EXPECT_EQ(client.state(), WebSocket::State::closed);
    EXPECT_EQ(client.end_code(), 4001);
    shore.wait(1);
    EXPECT_EQ(shore.server->state(), WebSocket::State::closed);
}

TEST(MemoryLine, lets_a_long_message_hold_up_what_follows_it) {
    Shore shore{.width = 100};
    WebSocket client = shore.open();
    for (const std::size_t length : {10, 200, 10}) shore.server->send(std::string(length, '-'));
    std::vector<std::size_t> come;  // in each half second
    for (int i = 0; i < 7; ++i) {
        shore.wait(0.5);
        come.push_back(0);
        while (client.take()) ++come.back();
    }
    EXPECT_EQ(come, (std::vector<std::size_t>{0, 0, 1, 0, 0, 0, 2}));
}

TEST(MemoryLine, loses_what_is_under_way_when_it_breaks) {
    Shore shore;
    WebSocket client = shore.open({.silence = 30});
    client.send("lost");
    shore.line.cut(true);
    shore.wait(1);
    EXPECT_FALSE(shore.server->take());
    EXPECT_EQ(client.state(), WebSocket::State::open) << "nobody knows yet";
    shore.wait(30);
    EXPECT_EQ(client.state(), WebSocket::State::closed);

    client = shore.open();
    shore.line.cut(false);
    EXPECT_EQ(client.state(), WebSocket::State::closed);
    EXPECT_EQ(shore.server->state(), WebSocket::State::closed);
}

TEST(MemoryLine, leaves_a_server_whose_client_has_gone_from_a_silent_line) {
    std::optional<WebSocket> server;
    {
        Shore shore;
        const WebSocket client = shore.open();
        shore.line.cut(true);
        server = std::move(shore.server);
    }
    EXPECT_EQ(server->state(), WebSocket::State::closed);
}

}  // namespace
