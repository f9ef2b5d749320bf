#include "net/session.h"

#include <fmt/chrono.h>

#include <algorithm>

#include "base/clock.h"
#include "base/format.h"
#include "base/log.h"

namespace {

constexpr double LONGEST_WAIT = 8;  ///< times the usual wait for the world
constexpr double ASLEEP = 3;        ///< a frame that took longer: the program was away
constexpr double MUTE_S = 5;
constexpr double NEWER_STATE_COMES = 0.5;  ///< seconds after the answer to an order
constexpr std::string_view GONE = "Отчёт уже удалён", LOST = "Связь потеряна — переподключение…";
constexpr WebSocketLimits GAME_SOCKET{.inbound = 8 << 20, .outbound = 1 << 20, .handshake = 60};

std::string file_in(const SessionRules& rules) {
    return rules.folder + (rules.stand_port > 0 ? "kingdom_stand.cfg" : "kingdom.cfg");
}

KingdomHost host_of(SessionRules rules) {
    if (rules.stand_port > 0) rules.host.name = "localhost", rules.host.game_port = rules.stand_port;
    return std::move(rules.host);
}

}  // namespace

PlayerSession::PlayerSession(Wire& wire, SessionRules rules)
    : wire_(wire),
      rules_(std::move(rules)),
      account_(wire, host_of(rules_), file_in(rules_)),
      chat_(wire, host_of(rules_), account_,
            {[this](const std::string& uid) -> std::optional<ChatRooms::Ruler> {
                 const Kingdom* const land = mirror_.is_attached() ? mirror_.game().kingdom : nullptr;
                 const auto id = Id::known("p_" + uid);
                 const MapObject* const city = land && id ? land->objects.find(*id) : nullptr;
                 if (!city) return std::nullopt;
                 return ChatRooms::Ruler{city->name, city->tag};
             },
             [this](const std::string& name) {
                 const Kingdom* const land = mirror_.is_attached() ? mirror_.game().kingdom : nullptr;
                 return land &&
                        std::ranges::any_of(land->objects.of(ObjectKind::player),
                                            [&](const MapObject* city) { return city->name == name; });
             }},
            chat_notes),
      orders_([this](std::string text) {
          return state_ == State::open && socket_ && socket_->send(std::move(text));
      }),
      patience_(rules_.ping_wait, rules_.bytes_per_second) {
    login_name = account_.login_name();
    display = account_.display();
    local_port = rules_.stand_port;
    world_wait_ = rules_.world_wait;
    heard_[0] = mirror_.entered.connect([this] { after_entering(); });
    heard_[1] = mirror_.city_moved.connect([this](Vec2 from) { city_moved(from); });
    heard_[2] = mirror_.others_changed.connect([this] {
        others_changed();
        alliance_changed();
    });
    heard_[3] = mirror_.live_changed.connect([this] { live_changed(); });
    heard_[4] = mirror_.heads_needed.connect([this] { working_.add(ask_heads()); });
    heard_[5] = orders_.refused.connect([this](const std::string& why) { mirror_.game().toast(why); });
    heard_[6] = chat_.changed.connect([this](ChatRoom) { chat_changed(); });
    heard_[7] = chat_.noticed.connect([this](const std::string& text) {
        if (mirror_.game().has_game()) mirror_.game().toast(text);
    });
    heard_[8] = chat_.opened.connect([this] { working_.add(refresh_group()); });
}

PlayerSession::~PlayerSession() { leave(); }

void PlayerSession::attach(GameState& game, GameClock& clock) {
    mirror_.attach(game, clock);
    game.net = this;
}

void PlayerSession::pass() {
    mirror_.pass();
    passed_.come();
}

// The account.

Task<Net::AccountAnswer> PlayerSession::sign_up(std::string login, std::string password) {
    return take_account(account_.sign_up(std::move(login), std::move(password)));
}

Task<Net::AccountAnswer> PlayerSession::sign_in(std::string login, std::string password) {
    return take_account(account_.sign_in(std::move(login), std::move(password)));
}

Task<Net::AccountAnswer> PlayerSession::take_account(Task<AccountAnswer> asked) {
    AccountAnswer answer = co_await std::move(asked);
    login_name = account_.login_name();
    display = account_.display();
    co_return answer;
}

Task<Net::AccountAnswer> PlayerSession::change_password(std::string old_one, std::string new_one) {
    auto asked = account_.change_password(std::move(old_one), std::move(new_one));
    AccountAnswer answer = co_await std::move(asked);
    if (answer.ok) working_.add(outlive_others());
    co_return answer;
}

/// The kingdom tells sessions apart by the second in which they began. This one is still an old one where the
/// sign-in with the new password was lost, or came within the same second.
Task<> PlayerSession::outlive_others() {
    for (int tries = 0; tries < 3; ++tries) {
        auto renewing = account_.renew();
        co_await std::move(renewing);
        if (account_.has_cut()) break;
        auto pause = wire_.pause(1);
        co_await std::move(pause);
    }
    cut_others();
}

/// The kingdom ends all sessions that are older than this one, once it knows it. Until it has answered, it is
/// told again with each connection.
void PlayerSession::cut_others() {
    if (!account_.has_cut() || state_ != State::open) return;
    socket_->send(message_text(SessionCutMessage{account_.token()}));
    cut_ping_ = ++pings_;
    socket_->send(message_text(PingMessage{cut_ping_}));
}

void PlayerSession::logout() {
    leave();
    if (!is_stand()) account_.logout();
    display.clear();
    need_account(SignIn::logout);
    forget_player();
}

/// Whoever signs in next finds nothing of the last one.
void PlayerSession::forget_player() {
    working_.clear();
    chat_.clear();
    groups_.forget();
    want_race_ = Race::none;
    want_name_.clear();
    mirror_.clear();
}

// The connection.

void PlayerSession::enter(Race race, const std::string& name) {
    want_race_ = race == Race::none ? rules_.comes_as : race;
    want_name_ = !name.empty() ? name : !rules_.name.empty() ? rules_.name : account_.display();
    if (is_stand()) {
        account_.pretend(want_name_, rules_.stand_key);
    } else if (!account_.has_session()) {
        hang_up(State::off);
        return need_account(SignIn::new_player);
    } else {
        account_.rename(want_name_);
    }
    display = want_name_;
    visit();
}

void PlayerSession::visit() {
    hang_up(State::off);
    visiting_ = keep_visiting();
}

double PlayerSession::retry_in() const {
    return retry_at_ > 0 ? std::max(0.0, retry_at_ - clocks::steady()) : 0;
}

void PlayerSession::retry_now() {
    tries_ = 0;
    if (state_ == State::off && retry_at_ > 0) retry_at_ = clocks::steady();
    const bool is_overdue = state_ == State::open && asked_world_at_ > 0 &&
                            clocks::steady() - asked_world_at_ >= rules_.world_wait;
    if (is_overdue) visit();
}

void PlayerSession::stay_here() {
    if (state_ != State::kicked) return;
    tries_ = 0;
    visit();
}

void PlayerSession::leave() {
    hang_up(State::off);
    chat_.close();
}

void PlayerSession::hang_up(State to) {
    visiting_.end();
    if (socket_) socket_->close();
    socket_.reset();
    state_ = to;
    retry_at_ = asked_world_at_ = 0;
    ++connections_;
    held_state_.reset();
    orders_.restart();
    mirror_.restart();
}

/// One connection after the other, until something has to happen first.
Task<> PlayerSession::keep_visiting() {
    for (;;) {
        auto connecting = connect();
        End end = co_await std::move(connecting);
        if (end == End::none) {
            auto listening = listen();
            end = co_await std::move(listening);
        }
        if (socket_) socket_->close();
        socket_.reset();
        asked_world_at_ = 0;
        ++connections_;
        held_state_.reset();
        mirror_.restart();
        if (orders_.restart() && mirror_.game().has_game())
            mirror_.game().toast("Связь прервалась — последние действия могли не дойти");
        if (end == End::over) co_return;
        state_ = State::off;
        auto waiting = wait_for_retry();
        co_await std::move(waiting);
    }
}

Task<> PlayerSession::wait_for_retry() {
    retry_at_ = clocks::steady() + retry_pause(static_cast<std::size_t>(tries_++)) * rules_.pause_unit;
    while (clocks::steady() < retry_at_) co_await passed_.next();
    retry_at_ = 0;
}

PlayerSession::End PlayerSession::lose(std::string why) {
    state_ = State::off;
    logs::info("NET связь потеряна: {}", why);
    status_changed(std::string(LOST));
    net_lost(why);
    return End::lost;
}

Task<PlayerSession::End> PlayerSession::connect() {
    if (!is_stand()) {
        status_changed("Вход…");
        auto renewing = account_.renew();
        const Account::Session session = co_await std::move(renewing);
        if (session == Account::Session::over) {
            state_ = State::off;
            need_account(SignIn::expired);
            co_return End::over;
        }
        if (session == Account::Session::unreachable) {
            status_changed("Вход не удался: нет связи с сервером");
            net_lost("login");
            co_return End::lost;
        }
        chat_.open();
    }
    const std::string url = host_of(rules_).game();
    logs::info("NET → {}", url);
    state_ = State::connecting;
    status_changed("Связь с королевством…");
    socket_.emplace(wire_, url, GAME_SOCKET);
    const double since = clocks::steady();
    while (socket_->state() == WebSocket::State::connecting) {
        if (clocks::steady() - since > rules_.connects_for) co_return lose("connect_timeout");
        co_await passed_.next();
    }
    if (socket_->state() == WebSocket::State::closed) co_return lose("closed");
    state_ = State::open;
    authenticate();
    co_return End::none;
}

void PlayerSession::authenticate() {
    AuthMessage message;
    message.token = account_.token();
    message.protocol = PROTOCOL_VERSION;
    message.version = CLIENT_VERSION;
    message.build = CLIENT_BUILD;
    message.forest = mirror_.forest();
    message.others_parts = true;
    if (want_race_ != Race::none) {
        message.race = name_of(want_race_);
        message.name = want_name_.empty() ? "Правитель" : want_name_;
    }
    patience_.begin(!message.forest.empty());
    socket_->send(message_text(message));
    asked_world_at_ = heard_at_ = watched_at_ = clocks::steady();
    pinged_at_ = 0;
    is_watched_ = false;
}

Task<PlayerSession::End> PlayerSession::listen() {
    const int connection = ++connections_;
    for (;;) {
        // One frame takes a single large message.
        std::size_t bytes = 0;
        while (bytes < (256 << 10)) {
            const auto text = socket_->take();
            if (!text) break;
            bytes += text->size();
            heard_at_ = clocks::steady();
            if (const End end = take(*text); end != End::none) co_return end;
            if (connection != connections_) co_return End::over;  // the player has gone another way
        }
        release_state();
        if (bytes == 0) {
            if (socket_->state() == WebSocket::State::closed)
                co_return lose("closed: " + socket_->end_reason());
            if (const End end = watch(); end != End::none) co_return end;
        }
        co_await passed_.next();
    }
}

/// Looks whether the other end is still there.
PlayerSession::End PlayerSession::watch() {
    const double now = clocks::steady();
    const bool was_asleep = now - std::exchange(watched_at_, now) > ASLEEP;
    if (asked_world_at_ > 0) {
        if (now - asked_world_at_ <= world_wait_) return End::none;
        world_wait_ = std::min(world_wait_ * 2, rules_.world_wait * LONGEST_WAIT);
        return lose("world_wait");
    }
    if (!is_watched_) return End::none;
    if (heard_at_ >= pinged_at_) pinged_at_ = 0;
    if (pinged_at_ > 0) {
        if (was_asleep) pinged_at_ = now;
        return now - pinged_at_ > patience_.seconds() ? lose("idle") : End::none;
    }
    if (now - heard_at_ > rules_.ping_idle) {
        socket_->send(message_text(PingMessage{++pings_}));
        pinged_at_ = now;
    }
    return End::none;
}

template <class Message, class Use>
PlayerSession::End PlayerSession::use(const std::string& text, Use use_it) {
    Message message;
    if (const auto fault = json::parse(text, message, {.form = Form::wire})) {
        logs::warning("NET {}: {}", Message::KIND, fault->text());
        return End::none;
    }
    using Used = decltype(use_it(std::move(message)));
    if constexpr (std::is_same_v<Used, End>)
        return use_it(std::move(message));
    else
        use_it(std::move(message));
    return End::none;
}

PlayerSession::End PlayerSession::take(const std::string& text) {
    const std::string_view kind = message_kind(text);
    if (kind != StateMessage::KIND) release_state();  // what follows a state may build on it
    const auto mirror = [this](auto message) { mirror_.take(std::move(message)); };

    if (kind == WorldMessage::KIND)
        return use<WorldMessage>(text, [&](WorldMessage message) {
            asked_world_at_ = 0;
            world_wait_ = rules_.world_wait;
            patience_.take(message, text.size());
            is_watched_ = true;
            mirror_.take(std::move(message));
            status_changed("");
            cut_others();
        });
    if (kind == FogMessage::KIND) return use<FogMessage>(text, mirror);
    if (kind == StateMessage::KIND)
        return use<StateMessage>(text, [this](const StateMessage& message) {
            held_state_ = message;
            held_at_ = clocks::steady();
        });
    if (kind == ObjectsMessage::KIND) return use<ObjectsMessage>(text, mirror);
    if (kind == OthersMessage::KIND)
        return use<OthersMessage>(text, [this](const OthersMessage& message) {
            const Id before = mirror_.alliance.id;
            mirror_.take(message);
            if (mirror_.alliance.id != before && !is_stand()) working_.add(refresh_group());
        });
    if (kind == LiveView::KIND) return use<LiveView>(text, mirror);
    if (kind == HeadsMessage::KIND) return use<HeadsMessage>(text, mirror);
    if (kind == ReportMessage::KIND) return use<ReportMessage>(text, mirror);
    if (kind == AckMessage::KIND)
        return use<AckMessage>(text, [this](const AckMessage& message) { orders_.take(message); });
    if (kind == RequestAckMessage::KIND)
        return use<RequestAckMessage>(text, [this](RequestAckMessage message) {
            mute(message.result);
            orders_.take(std::move(message));
        });
    if (kind == ToastMessage::KIND)
        return use<ToastMessage>(text, [this](const ToastMessage& message) {
            const bool is_muted = message.text == muted_ && clocks::steady() < muted_until_;
            muted_.clear();
            if (!is_muted) mirror_.game().toast(message.text);
        });
    if (kind == FeedMessage::KIND)
        return use<FeedMessage>(text, [this](const FeedMessage& message) {
            chat_.tell(message.text, fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(message.now)));
        });
    if (kind == PongMessage::KIND)
        return use<PongMessage>(text, [this](const PongMessage& message) {
            if (cut_ping_ == 0 || message.count != cut_ping_) return;
            cut_ping_ = 0;
            account_.confirm_cut();
        });
    if (kind == NeedRaceMessage::KIND) {
        asked_world_at_ = 0;
        tries_ = 0;
        need_race();
        return End::none;
    }
    if (kind == OldClientMessage::KIND)
        return use<OldClientMessage>(text, [this](const OldClientMessage& message) {
            state_ = State::old;
            chat_.close();
            status_changed("Обновите игру");
            old_client(message.url);
            return End::over;
        });
    if (kind == KickedMessage::KIND)
        return use<KickedMessage>(text, [this](const KickedMessage& message) {
            kick(message.why == "password" ? Kick::password : Kick::other_device);
            return End::over;
        });
    if (kind == ErrorMessage::KIND) return take_error(text);
    return End::none;
}

/// A state from before the player's last order would take back what he has just done. A newer one follows it,
/// unless that order changed nothing.
void PlayerSession::release_state() {
    if (!held_state_) return;
    if (!orders_.is_answered()) held_at_ = clocks::steady();
    const bool is_last = orders_.is_answered() && clocks::steady() - held_at_ > NEWER_STATE_COMES;
    if (!orders_.is_current(held_state_->seq) && !is_last) return;
    const StateMessage state = std::move(*std::exchange(held_state_, std::nullopt));
    mirror_.take_state(state);
}

PlayerSession::End PlayerSession::take_error(const std::string& text) {
    return use<ErrorMessage>(text, [this](const ErrorMessage& message) {
        if (message.code == "relogin") {
            kick(Kick::password);
            return End::over;
        }
        // Nothing more would come. The text stays to be read until the next try.
        if (message.text.find("Вход") != std::string::npos) account_.distrust();
        state_ = State::off;
        status_changed(message.text);
        return End::again;
    });
}

void PlayerSession::kick(Kick why) {
    state_ = State::kicked;
    chat_.close();
    if (why == Kick::password) account_.forget();
    kicked(why);
}

void PlayerSession::after_entering() {
    tries_ = 0;
    want_race_ = Race::none;
    entered();
    if (!is_stand()) working_.add(refresh_group());
}

// What the player does.

int PlayerSession::send_call(std::string_view method, std::string arguments) {
    const int number = mirror_.game().has_game() ? orders_.call(method, std::move(arguments)) : 0;
    if (number == 0) mirror_.game().toast("Нет связи — действие не выполнено");
    return number;
}

void PlayerSession::on_ack(int call, Answer accepted, std::string fail_text) {
    orders_.on_ack(call, std::move(accepted), std::move(fail_text));
}

Task<json::Raw> PlayerSession::k(std::string method, std::string arguments, double wait_s) {
    const int number = orders_.ask(method, std::move(arguments));
    if (number == 0) co_return refusal("Нет связи с королевством");
    const double until = clocks::steady() + wait_s;
    const int connection = connections_;
    while (clocks::steady() < until) {
        co_await passed_.next();
        if (connection != connections_) co_return refusal("Нет связи с королевством");
        if (auto answer = orders_.take_answer(number)) co_return std::move(*answer);
    }
    orders_.give_up(number);
    co_return refusal("Сервер не ответил");
}

/// The result of a fight that is shown has a card of its own; the toast that follows would tell it too early.
void PlayerSession::mute(const json::Raw& answer) {
    DuelAnswer duel;
    if (answer.text.find("\"replay\"") == std::string::npos) return;
    if (json::parse(answer.text, duel, {.form = Form::wire}) || !duel.replay || duel.text.empty()) return;
    muted_ = duel.text;
    muted_until_ = clocks::steady() + MUTE_S;
}

Task<ActionResult> PlayerSession::fetch_report(Id report) {
    constexpr double WAITS_FOR = 10;
    auto asked = k(std::string(request::report.method), request::report.arguments_text({report}), WAITS_FOR);
    const json::Raw result = co_await std::move(asked);
    ReportAnswer answer = request::report.answer(result);
    if (answer.ok && answer.report) {
        mirror_.keep_report(std::move(*answer.report));
        co_return ActionResult{};
    }
    if (answer.text == GONE) mirror_.drop_report(report);
    co_return ActionResult::refused(answer.text);
}

Task<> PlayerSession::refresh_live() {
    auto asked = ask(request::live);
    LiveAnswer answer = co_await std::move(asked);
    if (answer.ok) mirror_.take(std::move(answer.view));
}

Task<> PlayerSession::ask_heads() {
    auto asked = ask(request::report_heads);
    co_await std::move(asked);
}

// Alliance and chat.

bool PlayerSession::say(ChatRoom room, const std::string& text) {
    const GameState& game = mirror_.game();
    return chat_.say(room, text, {game.pname, game.alliance_tag}, game.now());
}

Task<ActionResult> PlayerSession::alliance_create(std::string name, std::string tag) {
    return change_group(groups_.found(std::move(name), std::move(tag)), "Альянс создан");
}

Task<ActionResult> PlayerSession::alliance_join(Id alliance) {
    return change_group(groups_.join(std::string(alliance.text())), "Вы в альянсе");
}

Task<ActionResult> PlayerSession::alliance_leave() {
    if (group().empty()) return Net::alliance_leave();
    return change_group(groups_.leave(), "Вы вышли из альянса");
}

Task<ActionResult> PlayerSession::change_group(Task<std::string> asked, std::string done) {
    std::string why = co_await std::move(asked);
    if (!why.empty()) co_return ActionResult::refused(std::move(why));
    auto refreshing = refresh_group();
    co_await std::move(refreshing);
    co_return ActionResult{true, std::move(done), {}};
}

/// The backend knows who is in which alliance; the kingdom has to hear of it.
Task<> PlayerSession::refresh_group() {
    auto looking = groups_.look_up();
    const bool is_known = co_await std::move(looking);
    if (!is_known) co_return;
    const std::string id = group().id;
    chat_.enter_alliance(id);
    if (state_ == State::open && mirror_.game().has_game() && mirror_.game().alliance.text() != id) {
        auto told = ask(request::set_alliance, id);
        co_await std::move(told);
    }
    alliance_changed();
}
