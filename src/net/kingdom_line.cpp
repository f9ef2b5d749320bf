#include "net/kingdom_line.h"

#include <algorithm>

#include "base/log.h"

namespace {

constexpr double LONGEST_WAIT = 8;  ///< times the usual wait for the world
constexpr WebSocketLimits SOCKET{.inbound = 8 << 20, .outbound = 1 << 20, .handshake = 60};

}  // namespace

KingdomLine::KingdomLine(Wire& wire, const SessionRules& rules, std::string url, Account* account,
                         Awake& awake)
    : wire_(wire),
      rules_(rules),
      url_(std::move(url)),
      account_(account),
      awake_(awake),
      world_wait_(rules.world_wait),
      patience_(rules.ping_wait, rules.bytes_per_second) {}

double KingdomLine::retry_in() const {
    return retry_at_ > 0 ? std::max(0.0, retry_at_ - clocks::steady()) : 0;
}

void KingdomLine::open() {
    close();
    open_ = keep_open();
}

void KingdomLine::close() {
    open_.end();
    if (socket_) socket_->close();
    socket_.reset();
    state_ = State::off;
    retry_at_ = 0;
    asked_world_at_.reset();
    ++connections_;
    ended(false);
}

void KingdomLine::retry_now() {
    tries_ = 0;
    if (state_ == State::off && retry_at_ > 0) retry_at_ = clocks::steady();
    if (state_ == State::open && asked_world_at_ && awake_.now() - *asked_world_at_ >= rules_.world_wait)
        open();
}

/// One connection after the other, until something has to happen first.
Task<> KingdomLine::keep_open() {
    for (;;) {
        auto connecting = connect();
        End end = co_await std::move(connecting);
        if (end == End::none) {
            auto listening = listen();
            end = co_await std::move(listening);
        }
        if (socket_) socket_->close();
        socket_.reset();
        asked_world_at_.reset();
        ended(true);
        if (end == End::over) co_return;
        state_ = State::off;
        auto waiting = wait_for_retry();
        co_await std::move(waiting);
    }
}

Task<> KingdomLine::wait_for_retry() {
    retry_at_ = clocks::steady() + retry_pause(static_cast<std::size_t>(tries_++)) * rules_.pause_unit;
    while (clocks::steady() < retry_at_) co_await awake_.next_frame();
    retry_at_ = 0;
}

KingdomLine::End KingdomLine::lose(std::string why) {
    state_ = State::off;
    logs::info("NET связь потеряна: {}", why);
    status_changed("Связь потеряна — переподключение…");
    lost(why);
    return End::lost;
}

Task<KingdomLine::End> KingdomLine::sign_in() {
    status_changed("Вход…");
    auto renewing = account_->renew();
    switch (co_await std::move(renewing)) {
        case Account::Session::good:
            admitted();
            co_return End::none;
        case Account::Session::unreachable:
            status_changed("Вход не удался: нет связи с сервером");
            lost("login");
            co_return End::lost;
        case Account::Session::over:
            break;
    }
    state_ = State::off;
    expired();
    co_return End::over;
}

Task<KingdomLine::End> KingdomLine::connect() {
    if (account_) {
        auto signing_in = sign_in();
        const End end = co_await std::move(signing_in);
        if (end != End::none) co_return end;
    }
    logs::info("NET → {}", url_);
    state_ = State::connecting;
    status_changed("Связь с королевством…");
    socket_.emplace(wire_, url_, SOCKET);
    const double since = awake_.now();
    while (socket_->state() == WebSocket::State::connecting) {
        if (awake_.now() - since > rules_.connects_for) co_return lose("connect_timeout");
        co_await awake_.next_frame();
    }
    if (socket_->state() == WebSocket::State::closed) co_return lose("closed");
    state_ = State::open;
    greet();
    co_return End::none;
}

void KingdomLine::greet() {
    const AuthMessage message = greeting();
    patience_.begin(!message.forest.empty());
    socket_->send(message_text(message));
    asked_world_at_ = awake_.now();
    heard_at_ = clocks::steady();
    pinged_at_.reset();
    is_watched_ = false;
    end_ = End::none;
}

Task<KingdomLine::End> KingdomLine::listen() {
    constexpr std::size_t AT_ONCE = 256 << 10;  ///< bytes: one frame takes a single large message
    const int connection = ++connections_;
    for (;;) {
        std::size_t bytes = 0;
        while (bytes < AT_ONCE) {
            const auto text = socket_->take();
            if (!text) break;
            bytes_ = text->size();
            bytes += bytes_;
            heard_at_ = clocks::steady();
            pinged_at_.reset();
            heard(*text);
            if (connection != connections_) co_return End::over;  // the player has gone another way
            if (end_ != End::none) co_return end_;
        }
        heard_all();
        if (bytes == 0) {
            if (socket_->state() == WebSocket::State::closed)
                co_return lose("closed: " + socket_->end_reason());
            if (const End end = watch(); end != End::none) co_return end;
        }
        co_await awake_.next_frame();
    }
}

/// Looks whether the other end is still there.
KingdomLine::End KingdomLine::watch() {
    if (asked_world_at_) {
        if (awake_.now() - *asked_world_at_ <= world_wait_) return End::none;
        world_wait_ = std::min(world_wait_ * 2, rules_.world_wait * LONGEST_WAIT);
        return lose("world_wait");
    }
    if (!is_watched_) return End::none;
    if (pinged_at_) return awake_.now() - *pinged_at_ > patience_.seconds() ? lose("idle") : End::none;
    if (clocks::steady() - heard_at_ > rules_.ping_idle) {
        ping();
        pinged_at_ = awake_.now();
    }
    return End::none;
}

int KingdomLine::ping() {
    send(message_text(PingMessage{++pings_}));
    return pings_;
}

void KingdomLine::take(const WorldMessage& world) {
    asked_world_at_.reset();
    world_wait_ = rules_.world_wait;
    patience_.take(world, bytes_);
    is_watched_ = true;
}

void KingdomLine::wait_for_player() {
    asked_world_at_.reset();
    tries_ = 0;
}
