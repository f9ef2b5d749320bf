#pragma once

#include <list>

#include "tests/session/shore.h"
#include "wire/server.h"

/// Water between devices and the kingdom, which the test rules: what the kingdom says may be held back, or
/// the line break.
class Strait {
  public:
    explicit Strait(Shore& shore)
        : shore_(shore),
          kingdom_("ws://127.0.0.1:" + std::to_string(shore.game_port) + "/game"),
          harbour_(shore.wire, {}, {}, [this](WebSocket device, const HttpRequest&) {
              ferries_.push_back({std::move(device), WebSocket(shore_.wire, kingdom_, {.inbound = 8 << 20})});
          }) {}

    int port() const { return harbour_.port(); }

    bool is_calm = true;  ///< else what the kingdom says waits

    template <class Done>
    void run(Shore::Device& device, Done done) {
        shore_.run({&device}, [&] {
            carry();
            return done();
        });
    }
    /// Brings a new player to the kingdom.
    void arrive(Shore::Device& device, const std::string& login) {
        const auto signed_up = shore_.run({&device}, device.session.sign_up(login, "password"));
        ASSERT_TRUE(signed_up.ok) << signed_up.error;
        device.session.enter(Race::humans, login);
        run(device, [&] { return device.entered == 1; });
    }
    /// Lets the kingdom's next message through. False when none waits.
    bool carry_one(Shore::Device& device) {
        for (Ferry& ferry : ferries_)
            if (const auto text = ferry.kingdom.take()) {
                const std::string kind(message_kind(*text));
                ferry.device.send(*text);
                kinds.push_back(kind);
                // All has come once the device has answered a ping.
                const Task<bool> arrived = ferry.device.arrived();
                run(device, [&] { return arrived.done(); });
                return true;
            }
        return false;
    }
    void cut() { ferries_.clear(); }
    /// Speaks in the kingdom's name.
    template <class Message>
    void say(const Message& message) {
        for (Ferry& ferry : ferries_) ferry.device.send(message_text(message));
    }

    std::vector<std::string> kinds;  ///< of the messages that were let through one by one
    int orders = 0;                  ///< number of the device's last call or request

  private:
    static int order_in(const std::string& text) {
        CallMessage order;
        return json::parse(text, order, {.form = Form::wire}) ? 0 : order.seq;
    }

    struct Ferry {
        WebSocket device, kingdom;
    };

    void carry() {
        for (Ferry& ferry : ferries_) {
            if (ferry.kingdom.state() == WebSocket::State::connecting) continue;
            while (const auto text = ferry.device.take()) {
                ferry.kingdom.send(*text);
                orders = std::max(orders, order_in(*text));
            }
            while (is_calm) {
                const auto text = ferry.kingdom.take();
                if (!text) break;
                ferry.device.send(*text);
            }
        }
        std::erase_if(ferries_, [](const Ferry& ferry) {
            return ferry.device.state() == WebSocket::State::closed ||
                   ferry.kingdom.state() == WebSocket::State::closed;
        });
    }

    Shore& shore_;
    const std::string kingdom_;
    std::list<Ferry> ferries_;
    Server harbour_;
};
