#include "net/session.h"

#include <fmt/chrono.h>

#include <algorithm>

#include "base/clock.h"
#include "base/log.h"

namespace {

constexpr double GREETED = 4;  ///< seconds until a player who enters has read the first words

std::string file_in(const SessionRules& rules) {
    return rules.folder + (rules.stand_port > 0 ? "kingdom_stand.cfg" : "kingdom.cfg");
}

KingdomHost host_of(const SessionRules& rules) {
    KingdomHost host = rules.host;
    if (rules.stand_port > 0)
        host.name = "localhost", host.game_port = rules.stand_port, host.backend_port = 0;
    return host;
}

/// The kingdom doesn't believe who the player is. It only says so in words.
bool refuses_token(const ErrorMessage& message) { return message.text.find("Вход") != std::string::npos; }

/// Who rules a city, as the kingdom's map tells.
ChatRooms::Directory directory_of(const Mirror& mirror) {
    const auto land = [&mirror]() -> const Kingdom* {
        return mirror.is_attached() ? mirror.game().kingdom : nullptr;
    };
    return {[land](const std::string& uid) -> std::optional<ChatRooms::Ruler> {
                const auto id = Id::known("p_" + uid);
                const MapObject* const city = land() && id ? land()->objects.find(*id) : nullptr;
                if (!city) return std::nullopt;
                return ChatRooms::Ruler{city->name, city->tag};
            },
            [land](const std::string& name) {
                return land() &&
                       std::ranges::any_of(land()->objects.of(ObjectKind::player),
                                           [&](const MapObject* city) { return city->name == name; });
            }};
}

/// Work that goes on to its end even if whoever waits for its answer goes.
template <class T>
Task<T> to_the_end(Tasks& owner, Task<T> work) {
    struct Answer {
        std::optional<T> value;
        Moment came;
    };
    const auto answer = std::make_shared<Answer>();
    const auto carry_out = [](Task<T> task, std::shared_ptr<Answer> to) -> Task<> {
        to->value = co_await std::move(task);
        to->came.come();
    };
    owner.add(carry_out(std::move(work), answer));
    if (!answer->value) co_await answer->came.next();
    co_return std::move(*answer->value);
}

}  // namespace

PlayerSession::PlayerSession(Wire& wire, SessionRules rules)
    : rules_(std::move(rules)),
      account_(wire, host_of(rules_), file_in(rules_)),
      line_(wire, rules_, host_of(rules_).game(), is_stand() ? nullptr : &account_, awake_),
      cut_(wire, account_, line_),
      orders_(awake_, [this](std::string text) { return line_.send(std::move(text)); }),
      groups_(wire, account_, [this] { return tell_alliance(); }),
      chat_(wire, host_of(rules_), account_, directory_of(mirror_), chat_notes),
      waiting_(file_in(rules_)) {
    login_name = account_.login_name();
    display = account_.display();
    local_port = rules_.stand_port;
    hear_of_line();
    hear_of_player();
    read_messages();
}

PlayerSession::~PlayerSession() { leave(); }

void PlayerSession::attach(GameState& game, GameClock& clock) {
    mirror_.attach(game, clock);
    game.net = this;
}

void PlayerSession::pass() {
    mirror_.pass();
    awake_.pass();
    tell_next();
}

void PlayerSession::hear_of_line() {
    line_.greeting = [this] { return greeting(); };
    heard_.push_back(line_.admitted.connect([this] { chat_.open(); }));
    heard_.push_back(line_.expired.connect([this] { need_account(SignIn::expired); }));
    heard_.push_back(line_.status_changed.connect([this](const std::string& text) { status_changed(text); }));
    heard_.push_back(line_.lost.connect([this](std::string_view why) {
        if (why == "idle") chat_.close();  // its line is as dead, and opens again with this one
        net_lost(why);
    }));
    heard_.push_back(line_.heard.connect([this](const std::string& text) {
        if (message_kind(text) != StateMessage::KIND) release_state();  // it may build on that
        reader_.read(text);
    }));
    heard_.push_back(line_.heard_all.connect([this] {
        release_state();
        tell_words();
    }));
    heard_.push_back(line_.ended.connect([this](bool by_itself) {
        words_.clear();
        muted_.clear();
        mirror_.restart();
        if (orders_.restart() && by_itself && mirror_.game().has_game())
            mirror_.game().toast("Связь прервалась — последние действия могли не дойти");
    }));
}

void PlayerSession::hear_of_player() {
    heard_.push_back(mirror_.entered.connect([this] {
        line_.succeed();
        want_race_ = Race::none;
        waiting_.pause(GREETED);
        entered();
        groups_.follow();
    }));
    heard_.push_back(mirror_.city_moved.connect([this](Vec2 from) { city_moved(from); }));
    heard_.push_back(mirror_.others_changed.connect([this] {
        others_changed();
        alliance_changed();
    }));
    heard_.push_back(mirror_.live_changed.connect([this] { live_changed(); }));
    heard_.push_back(mirror_.heads_needed.connect([this] { working_.add(ask_heads()); }));

    const auto tell = [this](const std::string& text) {
        if (mirror_.game().has_game()) mirror_.quote(text);
    };
    heard_.push_back(orders_.refused.connect(tell));
    heard_.push_back(
        orders_.answered.connect([this](const std::string& method, const json::Raw& answer, bool is_awaited) {
            take_answer(method, answer, is_awaited);
        }));
    heard_.push_back(chat_.changed.connect([this](ChatRoom) { chat_changed(); }));
    heard_.push_back(chat_.noticed.connect([this](std::vector<WaitingWords::Word> words) {
        std::erase_if(words, [this](const auto& word) { return !waiting_.hear(word); });
        waiting_.keep(std::move(words));
    }));
    heard_.push_back(chat_.opened.connect([this] { groups_.follow(); }));
    heard_.push_back(account_.changed_unheard.connect([this, tell] {
        cut_.begin();
        tell("Пароль всё же изменён. На других устройствах нужно войти заново");
    }));
}

// What the kingdom says.

void PlayerSession::read_messages() {
    const auto take_it = [this](auto message) { take(std::move(message)); };
    const auto mirror = [this](auto message) { mirror_.take(std::move(message)); };
    const auto order = [this](auto message) { orders_.take(std::move(message)); };

    reader_.on<WorldMessage>(take_it);
    reader_.on<FogMessage>(mirror);
    reader_.on<StateMessage>([this](StateMessage message) {
        mirror_.hear(message.now);
        orders_.take(std::move(message));
    });
    reader_.on<ObjectsMessage>(mirror);
    reader_.on<OthersMessage>(take_it);
    reader_.on<LiveView>(mirror);
    reader_.on<HeadsMessage>(mirror);
    reader_.on<ReportMessage>(mirror);
    reader_.on<AckMessage>(order);
    reader_.on<RequestAckMessage>(order);
    reader_.on<ToastMessage>([this](ToastMessage message) {
        // On a thin line the state that tells the same arrives frames later.
        if (message.now > 0) mirror_.hear(message.now);
        words_.push_back(std::move(message));
    });
    reader_.on<FeedMessage>([this](const FeedMessage& message) {
        chat_.tell(message.text, fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(message.now)));
    });
    reader_.on<PongMessage>([this](const PongMessage& message) { cut_.take(message); });
    reader_.on<NeedRaceMessage>([this](const NeedRaceMessage&) {
        line_.wait_for_player();
        need_race();
    });
    reader_.on<OldClientMessage>([this](const OldClientMessage& message) {
        line_.stop(State::old);
        chat_.close();
        status_changed("Обновите игру");
        old_client(message.url);
    });
    reader_.on<KickedMessage>([this](const KickedMessage& message) {
        kick(message.why == "password" ? Kick::password : Kick::other_device);
    });
    reader_.on<ErrorMessage>(take_it);
}

AuthMessage PlayerSession::greeting() const {
    AuthMessage message;
    message.token = account_.token();
    message.protocol = PROTOCOL_VERSION;
    message.version = CLIENT_VERSION;
    message.build = CLIENT_BUILD;
    message.forest = mirror_.forest();
    message.others_parts = message.takes_changes = true;
    if (want_race_ != Race::none) {
        message.race = name_of(want_race_);
        message.name = want_name_.empty() ? "Правитель" : want_name_;
    }
    return message;
}

void PlayerSession::take(WorldMessage message) {
    line_.take(message);
    if (!mirror_.take(std::move(message))) return line_.give_up("no such world");
    status_changed("");
    cut_.tell();
}

void PlayerSession::take(const OthersMessage& message) {
    const Id before = mirror_.alliance.id;
    mirror_.take(message);
    if (mirror_.alliance.id != before) groups_.follow();
}

void PlayerSession::tell_next() {
    if (!mirror_.is_attached() || !mirror_.game().has_game() || line_.state() != State::open) return;
    if (const auto text = waiting_.next(mirror_.game().now())) mirror_.take(ToastMessage{*text});
}

/// They come before all other news of their second, by which the client finds out most of it itself. When the
/// line has stood still, those of many seconds come together.
void PlayerSession::tell_words() {
    std::vector<WaitingWords::Word> later;
    for (const ToastMessage& message : std::exchange(words_, {})) {
        const bool is_muted = message.text == muted_ && clocks::steady() < muted_until_;
        if (is_muted) muted_.clear();
        const WaitingWords::Word word{message.text, message.until, message.now};
        const bool is_known = !waiting_.hear(word);
        if (is_muted || !mirror_.is_new(message.text) || is_known) continue;
        if (word.is_over(mirror_.game().now())) continue;  // the phone slept
        if (waiting_.take_place())
            mirror_.quote(message.text);
        else
            later.push_back(word);
    }
    if (!later.empty()) waiting_.keep(std::move(later));
}

void PlayerSession::take(const ErrorMessage& message) {
    if (message.code == "relogin") return kick(Kick::password);
    // Nothing more would come. The text stays to be read until the next try.
    if (refuses_token(message)) account_.distrust();
    line_.refuse();
    status_changed(message.text);
}

void PlayerSession::take_answer(const std::string& method, const json::Raw& answer, bool is_awaited) {
    if (method == request::report.method && !is_awaited) {
        ReportAnswer late = request::report.answer(answer);
        if (late.ok && late.report) mirror_.reports().keep(std::move(*late.report));
    }
    // The result of a fight that is shown has a card of its own; the toast that follows would tell it too
    // early.
    if (method == request::arena_fight.method) {
        constexpr double MUTE_S = 5;
        const DuelAnswer duel = request::arena_fight.answer(answer);
        if (!duel.replay || duel.text.empty()) return;
        muted_ = duel.text;
        muted_until_ = clocks::steady() + MUTE_S;
    }
}

void PlayerSession::release_state() {
    if (const auto state = orders_.release_state(mirror_.happened_at()))
        mirror_.take_state(*state, orders_.unseen(), orders_.trip());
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
    const bool was_another =
        mirror_.is_attached() && mirror_.game().has_game() && mirror_.game().uid != account_.uid();
    if (answer.ok && was_another) forget_player();
    co_return answer;
}

Task<Net::AccountAnswer> PlayerSession::change_password(std::string old_one, std::string new_one) {
    const auto change = [](PlayerSession& session, Task<AccountAnswer> asked) -> Task<AccountAnswer> {
        AccountAnswer answer = co_await std::move(asked);
        if (answer.ok) session.cut_.begin();
        co_return answer;
    };
    return to_the_end(working_,
                      change(*this, account_.change_password(std::move(old_one), std::move(new_one))));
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
    cut_.forget();
    chat_.clear();
    waiting_.clear();
    groups_.forget();
    want_race_ = Race::none;
    want_name_.clear();
    mirror_.clear();
}

void PlayerSession::kick(Kick why) {
    line_.stop(State::kicked);
    chat_.close();
    if (why == Kick::password) account_.forget();
    kicked(why);
}

// The way into the kingdom.

void PlayerSession::enter(Race race, const std::string& name) {
    want_race_ = race == Race::none ? rules_.comes_as : race;
    want_name_ = !name.empty() ? name : !rules_.name.empty() ? rules_.name : account_.display();
    if (is_stand()) {
        account_.pretend(want_name_, rules_.stand_key);
    } else if (!account_.has_session()) {
        line_.close();
        return need_account(SignIn::new_player);
    } else {
        account_.rename(want_name_);
    }
    display = want_name_;
    line_.open();
}

void PlayerSession::stay_here() {
    if (state() != State::kicked) return;
    line_.succeed();
    line_.open();
}

void PlayerSession::leave() {
    line_.close();
    chat_.close();
}

// What the player does.

int PlayerSession::send_call(std::string_view method, std::string arguments) {
    GameState& game = mirror_.game();
    const int number = game.has_game() ? orders_.call(method, std::move(arguments), game.now()) : 0;
    if (number == 0)
        game.toast("Нет связи — действие не выполнено");
    else if (game.ordered_at == 0)
        game.ordered_at = game.now();
    return number;
}

void PlayerSession::on_ack(int call, Answer accepted, std::string fail_text) {
    orders_.on_ack(call, std::move(accepted), std::move(fail_text));
}

Task<ActionResult> PlayerSession::fetch_report(Id report) {
    constexpr double WAITS_FOR = 10;
    auto asked = k(std::string(request::report.method), request::report.arguments_text({report}), WAITS_FOR);
    const json::Raw result = co_await std::move(asked);
    ReportAnswer answer = request::report.answer(result);
    if (answer.ok && answer.report) {
        mirror_.reports().keep(std::move(*answer.report));
        co_return ActionResult{};
    }
    if (answer.text == ReportAnswer::GONE) mirror_.reports().drop(report);
    co_return ActionResult::refused(answer.text);
}

void PlayerSession::all_are_helped() {
    mirror_.alliance.help = 0;
    alliance_changed();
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
    return to_the_end(working_, groups_.found(std::move(name), std::move(tag)));
}

Task<ActionResult> PlayerSession::alliance_join(Id alliance) {
    return to_the_end(working_, groups_.join(std::string(alliance.text())));
}

Task<ActionResult> PlayerSession::alliance_leave() { return to_the_end(working_, groups_.leave()); }

/// The backend knows who is in which alliance; the kingdom has to hear of it.
Task<bool> PlayerSession::tell_alliance() {
    const std::string id = group().id;
    chat_.enter_alliance(id);
    bool is_told = true;
    if (state() == State::open && mirror_.game().has_game() && mirror_.game().alliance.text() != id) {
        auto asked = ask(request::set_alliance, id);
        const Reply answer = co_await std::move(asked);
        is_told = answer.err.empty();  // else it was lost, or came too soon after others
    }
    alliance_changed();
    co_return is_told;
}
