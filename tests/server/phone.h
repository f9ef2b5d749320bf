/*
 * Puts a kingdom behind a real gate and lets a test talk to it through a WebSocket on the same
 * machine. Both ends share one `Wire`, so a client that waits for a message must also keep the
 * gate working: its reads go through `run`, which serves the two sides in turn until an answer, a
 * closed socket or the deadline. `play` is for the other need, to move the kingdom's time. Clients
 * hold a reference to the kingdom, so it has to outlive them.
 */
#pragma once

#include "server/gate.h"
#include "tests/base/deadline.h"
#include "tests/server/stand.h"
#include "wire/session_token.h"

/// A kingdom with its gate, whose time the test moves.
struct OpenKingdom : Stand {
    Wire wire;
    // Declared after `wire`, since it is built with it; members are destroyed in reverse, so the
    // gate goes first.
    Gate gate;

    explicit OpenKingdom(
        GateRules rules = {}, void (*add_services)(Realm&) = [](Realm&) {}, int side = 240)
        : Stand(side), gate(wire, own(std::move(rules))) {
        // Services are in place before the realm begins, and the gate opens only on a realm that
        // has begun.
        add_services(realm);
        realm.begin();
        gate.open(realm);
    }

    static std::string token(const std::string& uid, std::int64_t since = START,
                             std::int64_t until = START * 2) {
        return session_token::sign({.uid = uid, .iat = since, .exp = until}, "a key");
    }

    /// Lets messages come and go until `done()` holds.
    template <class Done>
    void run(Done done) {
        // `done()` is asked first, so a condition that already holds costs no waiting. The
        // deadline is set once for the whole loop, not for each round.
        for (const Deadline end; !done(); gate.tell()) {
            if (end.is_over()) throw std::runtime_error("nothing came");
            wire.wait(0.1);
        }
    }
    /// Lets time pass, second by second.
    void play(int seconds) {
        constexpr int FRAMES = 10;  ///< in which a second's news go out
        for (int i = 0; i < seconds; ++i) {
            wait(1);
            for (int frame = 0; frame < FRAMES; ++frame) gate.tell();
            wire.poll(10);  // all that is ready
        }
    }

  private:
    static GateRules own(GateRules rules) {
        // Port 0 lets the system pick a free one, which clients then learn from `gate.port()`.
        rules.port = rules.status_port = 0;
        // Must be the key that `token` signs with.
        rules.entrance.session_key = "a key";
        return rules;
    }
};

/// A client of it, which only knows what it was sent.
struct Phone {
    OpenKingdom& kingdom;
    WebSocket socket;
    std::vector<std::string> seen;  ///< kinds of the messages that have been taken

    explicit Phone(OpenKingdom& kingdom)
        : kingdom(kingdom), socket(kingdom.wire, "ws://127.0.0.1:" + std::to_string(kingdom.gate.port())) {
        kingdom.run([this] { return socket.state() == WebSocket::State::open; });
    }
    /// One who has entered.
    Phone(OpenKingdom& kingdom, const std::string& uid, AuthMessage message = {}) : Phone(kingdom) {
        send(auth(uid, std::move(message)));
        next<OthersMessage>();
    }

    static AuthMessage auth(const std::string& uid, AuthMessage message = {}) {
        // Only blank fields are filled in, so a test can spoil one of them and keep the rest
        // valid.
        if (message.token.empty()) message.token = OpenKingdom::token(uid);
        if (message.protocol == 0) message.protocol = PROTOCOL_VERSION;
        if (message.version.empty()) message.version = "1.36";
        if (message.build == 0) message.build = CLIENT_BUILD;
        if (message.race.empty()) message.race = "humans";
        return message;
    }

    template <class Message>
    void send(const Message& message) {
        socket.send(message_text(message));
    }

    std::string next_text() {
        std::optional<std::string> text;
        // The socket is emptied before its state is looked at, so a text that came before the
        // closing is still handed out.
        kingdom.run([&] { return (text = socket.take()) || socket.state() == WebSocket::State::closed; });
        if (!text) throw std::runtime_error("closed: " + socket.end_reason());
        seen.emplace_back(message_kind(*text));
        return *text;
    }
    /// The next message of that kind. Those before it go to `look(kind, text)`.
    template <class Message, class Look>
    Message next(Look look) {
        for (;;) {
            const std::string text = next_text();
            if (seen.back() != Message::KIND) {
                look(seen.back(), text);
                continue;
            }
            Message message;
            if (const auto fault = json::parse(text, message, {.form = Form::wire}))
                throw std::runtime_error(fault->text());
            return message;
        }
    }
    template <class Message>
    Message next() {
        return next<Message>([](const std::string&, const std::string&) {});
    }

    AckMessage call(const std::string& method, const std::string& arguments) {
        // Calls and requests share one counter. The first ack to arrive is taken without comparing
        // its number, so send one and wait before the next.
        send(CallMessage{++seq, method, json::Raw{arguments}});
        return next<AckMessage>();
    }
    json::Raw request(std::string_view method, std::string arguments) {
        RequestMessage message;
        message.seq = ++seq;
        message.method = method;
        message.arguments = {std::move(arguments)};
        send(message);
        return next<RequestAckMessage>().result;
    }
    template <class Answer, class... Args, class... Given>
    Answer ask(const Request<Answer(Args...)>& request, Given... given) {
        // `this->` is needed because the parameter hides the method of the same name.
        return request.answer(this->request(request.method, request.arguments_text({std::move(given)...})));
    }

    int seq = 0;
};
