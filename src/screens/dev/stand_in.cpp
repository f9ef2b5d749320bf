/*
 * Plays server and kingdom inside the program, timed by frames. Once an account is signed in,
 * `connect` starts `find_kingdom`, and its last steps set `inside_`, without which orders and
 * requests are refused. An order goes from `send_call` into `waiting_`; `carry_out` then lets the
 * real rules decide it in the account's city. `pass` runs as frames go by, ticks that city and
 * sends its state to the client when it has changed and no order waits. Losing, leaving, being
 * kicked and connecting anew all go through `close`, which drops what was under way.
 */
#include "screens/dev/stand_in.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <array>

#include "base/format.h"
#include "engine/frames.h"
#include "game/dispatch.h"
#include "game/march/report_head.h"
#include "game/new_game.h"
#include "game/progress/rewards.h"
#include "game/save.h"
#include "game/tick.h"
#include "kingdom/kingdom.h"
#include "net/backend_client.h"
#include "net/login.h"
#include "screens/dev/words/word.h"

namespace {

constexpr double CONNECTS_AFTER = 0.3, TRIES_FOR = 1, ACCOUNT_AFTER = 0.4;
constexpr std::int64_t SEED = 4711;

using About = Net::AccountAnswer::About;

Net::AccountAnswer refused(std::string error, About about) {
    return {.error = std::move(error), .about = about};
}
Net::AccountAnswer unreachable() { return {.error = "Нет связи с сервером", .no_connection = true}; }

/// The client has a land of its own, with the same on it.
std::unique_ptr<Kingdom> copy_of(const Kingdom& land) {
    // Same seed, size and map version, then the objects as they are now. What the client predicts
    // on its land leaves the city's own untouched.
    auto copy = std::make_unique<Kingdom>(land.seed(), land.size(), land.map_v());
    for (const MapObject& object : land.objects) copy->objects.put(object);
    return copy;
}

}  // namespace

// The kingdom's side of one account: the state in which the rules decide, and the world that this
// state asks. It notes its own changes for `pass` to send.
struct StandIn::City : World {
    City(StandIn& kingdom, const std::function<void(GameState&)>& begin)
        : kingdom(kingdom), state(kingdom.clock_) {
        // Runs before the listener is there, so filling the state doesn't count as a change.
        // `find_kingdom` sends the first state in any case.
        begin(state);
        state.mode = GameState::Mode::deciding;
        state.world = this;
        heard = state.changed.connect([this] { changed = true; });
    }

    // Levels count from 1, so level 3 is row 2. Gives the reward once: without a pass, outside its
    // levels, with too few points or for a level already claimed, nothing changes and the answer
    // is false.
    bool season_claim(GameState& player, int level) override {
        std::optional<PassView>& pass = kingdom.seen.live.season;
        if (!pass || level < 1 || level > std::ssize(pass->levels)) return false;
        const PassView::Level& row = pass->levels[static_cast<std::size_t>(level - 1)];
        if (pass->points < row.need || std::ranges::count(pass->claimed, level) > 0) return false;
        pass->claimed.push_back(level);
        rules::give_reward(player, row.reward);
        kingdom.live_changed();
        return true;
    }

    StandIn& kingdom;
    GameState state;
    bool changed = false;
    // Last of the members and so destroyed first, before the state it listens to and the flag its
    // lambda writes.
    Connection heard;
};

StandIn::StandIn() : passed_(frames::passed().connect([this](double seconds) { pass(seconds); })) {}
// Defined here because destroying the accounts needs the whole of `City`, which the header only
// declares.
StandIn::~StandIn() = default;

// A new client takes the place of the one before. `close` comes first, so that nothing begun for
// the old client goes on with the new one's state.
void StandIn::attach(GameState& game, GameClock&) {
    close(State::off);
    player_ = &game;
    game.net = this;
    game.world = this;
}

// Makes the account "dev" and signs it in without asking for a password. The city exists at once,
// so `find_kingdom` needs no race from this player. A city that "dev" had before is replaced.
void StandIn::invite(const DevWords& words) {
    login_name = display = "dev";
    signed_in_ = true;
    accounts_[login_name].city = std::make_unique<City>(*this, [&](GameState& city) {
        staging::Staged staged{city, words};
        dev::act(staged);
        // The words may have begun a game already; a new one here would wipe out what they set up.
        if (!city.has_game()) new_game(city, Race::humans, SEED);
        city.uid = "dev";
        if (city.pname.empty()) city.pname = "Проверка";
    });
}

// Null also for an account whose player hasn't chosen his people yet.
GameState* StandIn::city() {
    const auto account = accounts_.find(login_name);
    return account != accounts_.end() && account->second.city ? &account->second.city->state : nullptr;
}

// The account.

Task<Net::AccountAnswer> StandIn::sign_up(std::string login, std::string password) {
    // Accounts are kept under the normalised login, so every look-up has to use the same form.
    // Malformed input is refused at once; what depends on the accounts waits for the answer time.
    login = login::norm_login(login);
    if (auto problem = login::login_problem(login); !problem.empty())
        co_return refused(problem, About::login);
    if (auto problem = login::password_problem(password); !problem.empty())
        co_return refused(problem, About::password);
    co_await frames::after(ACCOUNT_AFTER);
    // Looked at after the wait, so a cut in the meantime counts too.
    if (is_cut_) co_return unreachable();
    if (accounts_.contains(login)) co_return refused("Логин занят — придумайте другой", About::login);
    accounts_[login].password = password;
    login_name = display = login;
    signed_in_ = true;
    co_return AccountAnswer{.ok = true, .is_new = true};
}

Task<Net::AccountAnswer> StandIn::sign_in(std::string login, std::string password) {
    login = login::norm_login(login);
    // While the lock lasts the password isn't even compared, so the right one is refused as well.
    if (const int left = lock_left(login)) co_return refused(login::lock_text(left), About::password);
    co_await frames::after(ACCOUNT_AFTER);
    if (is_cut_) co_return unreachable();
    AccountAnswer answer = checked(login, password);
    if (answer.ok) {
        login_name = display = login;
        signed_in_ = true;
    }
    co_return answer;
}

// Compares the password and counts failures in a row; a success sets the count back to 0. An
// unknown login counts nothing and is marked `no_login`.
Net::AccountAnswer StandIn::checked(const std::string& login, const std::string& password) {
    const auto found = accounts_.find(login);
    if (found == accounts_.end()) {
        AccountAnswer answer = refused("Нет такого логина. Создать аккаунт?", About::login);
        answer.no_login = true;
        return answer;
    }
    Account& account = found->second;
    if (account.password == password) {
        account.fails = 0;
        return {.ok = true};
    }
    // Counted before it is compared: the failure that reaches `MAX_FAILS` is the one that locks.
    if (++account.fails < login::MAX_FAILS) return refused(login::fail_text(account.fails), About::password);
    // After the lock he has the full number of tries again.
    account.fails = 0;
    account.locked_until = frames::now() + login::LOCK_S;
    // One less, because `lock_left` rounds down and will say the same a moment later.
    return refused(login::lock_text(login::LOCK_S - 1), About::password);
}

Task<Net::AccountAnswer> StandIn::change_password(std::string old_one, std::string new_one) {
    if (auto problem = login::password_problem(new_one); !problem.empty())
        co_return refused(problem, About::new_password);
    co_await frames::after(ACCOUNT_AFTER);
    if (is_cut_) co_return unreachable();
    // `at` throws for an unknown name, so somebody must have signed up, signed in or been invited
    // before.
    Account& account = accounts_.at(login_name);
    if (account.password != old_one) co_return refused("Неверный текущий пароль", About::old_password);
    account.password = new_one;
    co_return AccountAnswer{.ok = true};
}

int StandIn::lock_left(const std::string& login) const {
    const auto account = accounts_.find(login::norm_login(login));
    if (account == accounts_.end()) return 0;
    // Whole seconds, rounded down; a lock that has run out gives 0, not a negative number.
    return static_cast<int>(std::max(0.0, account->second.locked_until - frames::now()));
}

// The state is settled before `need_account` fires, so whoever hears it finds nobody signed in.
// The account and its city stay.
void StandIn::logout() {
    close(State::off);
    signed_in_ = false;
    display.clear();
    need_account(SignIn::logout);
}

// The connection.

void StandIn::enter(Race race, const std::string& name) {
    // Kept over failed tries until `find_kingdom` has a city for the player; an empty name leaves
    // the earlier one.
    want_race_ = race;
    if (!name.empty()) display = name;
    connect();
}

void StandIn::connect() {
    close(State::off);
    if (!signed_in_) return need_account(SignIn::new_player);
    connecting_ = find_kingdom();
}

// One try to get in, from connecting to the first state. It can stop on the way: lost when cut,
// closed for an old version, or left open while a race is still to be chosen.
Task<> StandIn::find_kingdom() {
    connection_ = State::connecting;
    status_changed("Связь с королевством…");
    co_await frames::after(is_cut_ ? TRIES_FOR : CONNECTS_AFTER);
    // Read again after the wait: if `mend` came meanwhile, this try still gets through.
    if (is_cut_) {
        lose("connect_timeout");
        co_return;
    }
    connection_ = State::open;
    // The connection is open but `inside_` is still false, so orders sent during this silence are
    // refused.
    co_await frames::after(world_after);
    if (!new_version_.empty()) {
        // Neither `pass`, `retry_now` nor `stay_here` connects again from `old`.
        close(State::old);
        status_changed("Обновите игру");
        old_client(new_version_);
        co_return;
    }
    // Not before the kingdom has spoken: a connection lost earlier counts as one more failed try
    // for the next pause.
    tries_ = 0;
    Account& account = accounts_.at(login_name);
    // Stays open but not inside; `enter` with a race connects again and comes past this point.
    if (!account.city && want_race_ == Race::none) {
        need_race();
        co_return;
    }
    if (!account.city) {
        account.city = std::make_unique<City>(*this, [this](GameState& city) {
            city.pname = display;
            new_game(city, want_race_, SEED);
        });
        co_await frames::next();  // the kingdom works elsewhere, not in its player's frames
    }
    want_race_ = Race::none;
    status_changed("");
    player_->mode = GameState::Mode::predicting;
    player_->settle_on(copy_of(*account.city->state.kingdom));
    // Set before `entered` fires, so that whoever hears it can send orders at once.
    inside_ = true;
    send_state();
    entered();
}

void StandIn::lose(std::string_view why) {
    close(State::off);
    // After `close`, which sets `retry_at_` to 0. The pause is reckoned from the losses before
    // this one, so the first gets `retry_pause(0)`.
    retry_at_ = frames::now() + retry_pause(tries_++);
    status_changed("Связь потеряна — переподключение…");
    net_lost(why);
}

// Ends the try to connect and all answers still to come. Orders that were waiting are dropped,
// without an answer and without a toast.
void StandIn::close(State to) {
    connecting_.end();
    // Has to go together with `waiting_`: a `carry_out` that went on would take its order from
    // there and find none.
    answering_.clear();
    waiting_.clear();
    inside_ = false;
    retry_at_ = 0;
    connection_ = to;
}

void StandIn::cut() {
    is_cut_ = true;
    // When off, kicked or old there is nothing to lose, and a retry already planned keeps its
    // time.
    if (connection_ == State::open || connection_ == State::connecting) lose("closed");
}

void StandIn::kick(Kick why) {
    // `close` leaves no retry planned, so the way back is `stay_here`. After `Kick::password` that
    // leads to `need_account`, as he is signed out.
    close(State::kicked);
    if (why == Kick::password) signed_in_ = false;
    kicked(why);
}

void StandIn::refuse_version(const std::string& address) {
    new_version_ = address;
    // Whoever is in goes through `find_kingdom` again and is stopped there. One who is still
    // connecting meets the same check without this.
    if (connection_ == State::open) connect();
}

double StandIn::retry_in() const { return std::max(0.0, retry_at_ - frames::now()); }

void StandIn::retry_now() {
    // The next pauses start from the shortest count again, even if nothing connects now.
    tries_ = 0;
    if (connection_ == State::off && signed_in_) connect();
}

void StandIn::stay_here() {
    if (connection_ == State::kicked) connect();
}

// The kingdom.

void StandIn::pass(double seconds) {
    // The cities were made with `clock_`; frozen at the player's time, it lets both sides judge by
    // the same moment.
    if (player_) clock_.freeze(player_->sys_time());
    // `retry_at_` is above 0 after a loss, but 0 after `leave` or `logout`, so somebody who went
    // by himself isn't brought back.
    if (connection_ == State::off && retry_at_ > 0 && frames::now() >= retry_at_) connect();
    since_tick_ += seconds;
    if (!inside_) return;
    City& city = *accounts_.at(login_name).city;
    if (since_tick_ >= 1) {
        // Set to 0, not lowered by 1: a frame of three seconds gives one tick, not three.
        since_tick_ = 0;
        rules::tick(city.state);
    }
    // A state from before the player's last order would take back what he has just done.
    if (city.changed && waiting_.empty()) send_state();
}

void StandIn::send_state() {
    City& city = *accounts_.at(login_name).city;
    // Cleared first, so a change that comes while sending is sent next time.
    city.changed = false;
    rules::tick(*player_);  // he hears what has ended by then
    // Goes through the text of the wire form, so the client gets what that form carries; reports
    // and fog follow separately.
    apply_state(*player_, state_text(city.state, Form::wire), Form::wire);
    send_reports(city.state);
    // `fog_v` rises only when the fog differs.
    if (player_->fog != city.state.fog) player_->fog = city.state.fog, ++player_->fog_v;
    player_->touch();
}

// Rebuilds the client's list in the city's order. With 3, 2, 1 in the city and 2, 1 at the client,
// 3 comes as a head while 2 and 1 stay as the client has them, fetched in full or not. What the
// city no longer has drops out.
void StandIn::send_reports(const GameState& city) {
    std::vector<Report> all;
    for (const Report& report : city.reports) {
        const auto known = std::ranges::find(player_->reports, report.id, &Report::id);
        const bool is_known = known != player_->reports.end();
        all.push_back(is_known ? std::move(*known) : rules::headed_report(rules::report_head(report)));
    }
    player_->reports = std::move(all);
}

Task<ActionResult> StandIn::fetch_report(Id id) {
    constexpr double WAITS_FOR = 10;
    // The request itself goes through `k`, so delay, loss and refusal work as for others; the
    // report is then taken straight from the city.
    auto asking = k("report", "", WAITS_FOR);
    const json::Raw result = co_await std::move(asking);
    if (const ReportAnswer answer = request::report.answer(result); !answer.ok)
        co_return ActionResult::refused(answer.text);
    const std::vector<Report>& all = accounts_.at(login_name).city->state.reports;
    const auto report = std::ranges::find(all, id, &Report::id);
    const auto place = std::ranges::find(player_->reports, id, &Report::id);
    if (report == all.end()) {
        // Gone from the city, so the client loses its head of it too.
        if (place != player_->reports.end()) player_->reports.erase(place);
        player_->touch();
        co_return ActionResult::refused(ReportAnswer::GONE);
    }
    if (place != player_->reports.end()) *place = *report;
    player_->touch();
    co_return ActionResult{};
}

// The player's alliance.

void StandIn::all_are_helped() {
    seen.alliance.help = 0;
    alliance_changed();
}

Task<std::optional<std::vector<AllianceRow>>> StandIn::alliance_list(std::string) {
    // A copy: changing `orders` during the wait doesn't alter a request already on its way. The
    // other requests do the same.
    const Manner manner = orders;
    co_await frames::after(manner.after);
    if (!inside_ || manner.lost || !manner.refusal.empty()) co_return std::nullopt;
    co_return seen.alliances;
}

Task<std::string> StandIn::change_group(AllianceGroup group) {
    const Manner manner = orders;
    co_await frames::after(manner.after);
    if (!inside_ || manner.lost) co_return "Нет связи с сервером";
    if (!manner.refusal.empty()) co_return manner.refusal;
    seen.group = std::move(group);
    // The view of the former alliance must not outlast it.
    seen.alliance = {};
    city()->alliance = Id(seen.group.id);
    city()->alliance_tag = seen.group.tag;
    // Marks the city as changed, so `pass` brings the new membership to the client.
    city()->touch();
    alliance_changed();
    co_return "";
}

Task<ActionResult> StandIn::alliance_create(std::string name, std::string tag) {
    auto changing = change_group({.id = "a_new", .name = std::move(name), .tag = std::move(tag), .count = 1});
    const std::string refused = co_await std::move(changing);
    co_return refused.empty() ? ActionResult{true, "Альянс создан", {}} : ActionResult::refused(refused);
}

Task<ActionResult> StandIn::alliance_join(Id alliance) {
    const auto row = std::ranges::find(seen.alliances, alliance, &AllianceRow::id);
    if (row == seen.alliances.end()) co_return ActionResult::refused("Такого альянса нет");
    // Copied from the row before anything waits, as `seen.alliances` may change meanwhile. The
    // player counts as well: 12 members become 13.
    auto changing = change_group({std::string(row->id.text()), row->name, row->tag, row->count + 1});
    const std::string refused = co_await std::move(changing);
    co_return refused.empty() ? ActionResult{true, "Вы в альянсе", {}} : ActionResult::refused(refused);
}

Task<ActionResult> StandIn::alliance_leave() {
    auto changing = change_group({});
    const std::string refused = co_await std::move(changing);
    co_return refused.empty() ? ActionResult{true, "Вы вышли из альянса", {}}
                              : ActionResult::refused(refused);
}

// The span looks into `seen.chat`, so it holds until the next `talk` in that room. A room without
// messages gives an empty one.
std::span<const ChatMessage> StandIn::history(ChatRoom room) const {
    const auto found = seen.chat.find(room);
    return found == seen.chat.end() ? std::span<const ChatMessage>() : found->second;
}

bool StandIn::is_joined(ChatRoom room) const {
    // The alliance is read from the client's state, so its room opens once the changed state has
    // arrived.
    return inside_ && (room == ChatRoom::world || !player_->alliance.empty());
}

bool StandIn::say(ChatRoom room, const std::string& text) {
    ChatMessage line{.text = chat_line(text), .name = login_name, .ruler = player_->pname, .mine = true};
    if (line.text.empty() || !is_joined(room)) return false;
    chat_notes.said(room, line.text, player_->now());
    // A lost line still returns true and is noted as said, but never appears in the history.
    if (!orders.lost) answering_.add(spread(room, std::move(line)));
    return true;
}

Task<> StandIn::spread(ChatRoom room, ChatMessage line) {
    co_await frames::after(std::max(orders.after, 1e-3));
    talk(room, std::move(line));
}

void StandIn::talk(ChatRoom room, ChatMessage line) {
    constexpr std::size_t KEPT = 100;
    // Lines of the system keep their text as it is and get no id.
    if (!line.system) line.text = chat_line(line.text);
    if (line.id.empty() && !line.system) line.id = "line" + std::to_string(++lines_);
    // UTC, so second 0 gives "1970-01-01T00:00:00Z".
    if (line.time.empty()) line.time = fmt::format("{:%FT%TZ}", fmt::gmtime(player_->now()));
    chat_notes.heard(room, line);
    std::vector<ChatMessage>& said = seen.chat[room];
    said.push_back(std::move(line));
    // The 101st message pushes out the oldest.
    if (said.size() > KEPT) said.erase(said.begin());
    chat_changed();
}

// Gives the order a number from 1 up, by which `on_ack` finds it; 0 means that it wasn't sent.
int StandIn::send_call(std::string_view method, std::string arguments) {
    if (!inside_) {
        player_->toast("Нет связи — действие не выполнено");
        return 0;
    }
    waiting_[++calls_] = {std::string(method), std::move(arguments), {}, {}};
    // A lost order stays in `waiting_` until `close`, and as long as it is there `pass` sends no
    // state.
    if (!orders.lost) answering_.add(carry_out(calls_));
    return calls_;
}

void StandIn::on_ack(int call, Answer accepted, std::string fail_text) {
    const auto order = waiting_.find(call);
    // The order may be done or dropped already, or was never sent and has number 0.
    if (order == waiting_.end()) return;
    order->second.accepted.push_back(std::move(accepted));
    if (!fail_text.empty()) order->second.fail_text = std::move(fail_text);
}

Task<> StandIn::carry_out(int call) {
    const Manner manner = orders;
    // At least a millisecond, even with `after` at 0: the caller needs the number from `send_call`
    // to add his `on_ack` before the order leaves `waiting_`.
    co_await frames::after(std::max(manner.after, 1e-3));
    const Order order = std::move(waiting_.extract(call).mapped());
    City& city = *accounts_.at(login_name).city;
    // Also when it is refused, so that a fresh state takes back what the client had predicted.
    city.changed = true;
    ActionResult result = ActionResult::refused(manner.refusal);
    if (manner.refusal.empty())
        result = dispatch(city.state, order.method, order.arguments).value_or(ActionResult::refused());
    if (manner.state_first > 0) {
        // Clears `changed`, so the state isn't sent again unless something else happens before the
        // answer.
        send_state();
        co_await frames::after(manner.state_first);
    }
    if (result)
        for (const Answer& then : order.accepted) then(result);
    else if (const std::string& why = result.text.empty() ? order.fail_text : result.text; !why.empty())
        player_->toast(why);
}

// The bracket ends the method's name: `gate[` fits each request of `gate`, but none of
// `gate_back`.
std::string StandIn::beginning(std::string_view method, std::string_view part) {
    return std::string(method) + '[' + (part.empty() ? "" : '"' + std::string(part) + '"');
}

Task<json::Raw> StandIn::k(std::string method, std::string arguments, double wait_s) {
    if (!inside_) co_return no_answer(NO_CONNECTION);
    const std::string request = method + arguments;
    // Noted even if the answer gets lost, but not when the player isn't inside.
    asked.emplace_back(std::move(method), std::move(arguments));
    const Manner manner = orders;
    co_await frames::after(manner.lost ? wait_s : std::min(manner.after, wait_s));
    // With `after` at 12 and `wait_s` at 10, the caller hears after 10 s that nobody answered.
    if (manner.lost || manner.after > wait_s) co_return no_answer("Сервер не ответил");
    const auto answer =
        std::ranges::find_if(answers_, [&](const auto& known) { return request.starts_with(known.first); });
    if (answer != answers_.end() && manner.refusal.empty()) co_return json::Raw{answer->second};
    const Reply reply{manner.refusal.empty(), manner.refusal, {}};
    co_return json::Raw{json::text(reply, Form::wire)};
}
