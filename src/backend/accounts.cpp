#include "backend/accounts.h"

#include <algorithm>
#include <vector>

#include "backend/passwords.h"
#include "backend/refusal.h"
#include "backend/unique_id.h"
#include "base/base64.h"
#include "base/clock.h"
#include "base/digest.h"
#include "base/text.h"
#include "wire/session_token.h"

namespace {

constexpr int THREADS = 2;
constexpr std::size_t LINE = 50;  ///< passwords that may wait from one network
constexpr double HOUR = 3600;
constexpr int MAX_DISPLAY_NAME = 64;

std::int64_t now() { return static_cast<std::int64_t>(clocks::device()); }

void check_login(std::string_view name) {
    const auto fits = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_'; };
    if (name.size() < 3 || name.size() > 16 || !std::all_of(name.begin(), name.end(), fits))
        throw Refusal(400, "Логин: 3–16 латинских букв, цифр или _");
}

void check_password(std::string_view password) {
    const int length = text::length(password);
    if (length < 8 || length > 64) throw Refusal(400, "Пароль: от 8 до 64 символов");
}

/// The login in an address that a client has made from it.
std::string login_of(const std::string& email) {
    const auto at = email.find("@login.");
    if (at == std::string::npos || email.size() > 100) throw Refusal(403, "Вход только по логину и паролю");
    std::string name = email.substr(0, at);
    check_login(name);
    return name;
}

const std::string TOO_MANY_TRIES = "Слишком много попыток. Попробуйте через минуту";
const std::string TOO_MANY_SIGN_UPS = "Слишком много регистраций с этого адреса. Попробуйте через час";

}  // namespace

Accounts::Accounts(Wire& wire, Database& database, AccountRules rules, std::string session_key)
    : database_(database),
      rules_(rules),
      session_key_(std::move(session_key)),
      tries_(rules.wrong_passwords, rules.lock, TOO_MANY_TRIES),
      tries_in_sum_(rules.wrong_in_sum, rules.lock, TOO_MANY_TRIES),
      visits_(rules.right_passwords, rules.lock, TOO_MANY_TRIES),
      registrations_(rules.registrations, HOUR, TOO_MANY_SIGN_UPS),
      turns_(wire, THREADS),
      workers_(wire, THREADS) {}

Task<SignedIn> Accounts::sign_up(std::string name, std::string email, std::string password,
                                 std::string network) {
    if (login_of(email) != name) throw Refusal(400, "Логин: 3–16 латинских букв, цифр или _");
    check_password(password);
    auto line = turn_of(network);
    const OneByOne::Turn turn = co_await std::move(line);

    const auto check_free = [&] {
        if (database_.ask("SELECT 1 FROM accounts WHERE name = ? OR email = ?", name, email).next())
            throw Refusal(409, "Логин занят");
    };
    check_free();
    registrations_.check(network);
    const std::string hashed = co_await hash(std::move(password));
    check_free();  // somebody elsewhere may have taken it meanwhile
    const std::string uid = unique_id();
    Transaction change(database_, Database::Safety::now);
    database_.change("INSERT INTO accounts(id, name, email, password) VALUES(?, ?, ?, ?)", uid, name, email,
                     hashed);
    SignedIn answer = open_session(uid, name);
    change.commit();
    registrations_.count(network);
    answer.created = true;
    co_return answer;
}

Task<SignedIn> Accounts::sign_in(std::string email, std::string password, std::string network) {
    login_of(email);
    check_password(password);
    auto line = turn_of(network);
    const OneByOne::Turn turn = co_await std::move(line);

    std::string uid, name, hashed;
    {
        Rows account = database_.ask("SELECT id, name, password FROM accounts WHERE email = ?", email);
        if (!account.next()) throw Refusal(404, "Нет такого логина");
        uid = account.text(0), name = account.text(1), hashed = account.text(2);
    }
    visits_.check(uid);
    // Who guesses at one place must not lock the owner out at another. What is refused here doesn't count for
    // the account.
    const std::string who = uid + " " + network;
    if (tries_.is_locked(who)) tries_in_sum_.count(network);  // whoever goes on guessing uses up his network
    tries_in_sum_.check(network);
    tries_.check(who);
    // Whoever guesses from everywhere has one try at each place. The owner needs no more, wherever he is.
    if (tries_.of(who) > 0) tries_in_sum_.check(uid);

    const bool matches = co_await is_password(std::move(password), hashed);
    // It may have been changed meanwhile, which ends the sessions of those who knew the old one.
    if (!matches ||
        !database_.ask("SELECT 1 FROM accounts WHERE id = ? AND password = ?", uid, hashed).next()) {
        tries_.count(who);
        for (const std::string& sum : {network, uid}) tries_in_sum_.count(sum);
        throw Refusal(401, "Неверный пароль");
    }
    tries_.forget(who);
    visits_.count(uid);
    end_old_sessions(uid);
    co_return open_session(uid, name);
}

SignedIn Accounts::refresh(const std::string& refresh_token) {
    const std::string secret = refresh_token.substr(refresh_token.rfind('.') + 1);
    const std::string refresh = digest::hex(digest::sha256(secret));
    Session session;
    {
        Rows found = database_.ask(
            "SELECT sessions.id, accounts.id, name FROM sessions JOIN accounts ON accounts.id = account "
            "WHERE refresh = ? AND ends > ?",
            refresh, now());
        if (!found.next()) throw Refusal(401, "Сессия закончилась — войдите снова");
        session = {found.text(0), found.text(1), found.text(2)};
    }
    database_.change("UPDATE sessions SET ends = ? WHERE id = ?", now() + rules_.session_lasts, session.id);
    // The secret stays: a client that never got this answer must be able to ask again.
    return tokens_of(session, secret);
}

void Accounts::sign_out(const Session& session) {
    database_.change("DELETE FROM sessions WHERE id = ?", session.id);
    session_ended(session.id);
}

Session Accounts::session_of(std::string_view token) {
    const auto claims = session_token::read(token, session_key_);
    const bool good = claims && claims->exp >= now() &&
                      database_.ask("SELECT 1 FROM sessions WHERE id = ?", claims->sid).next();
    if (!good) throw Refusal(401, "Войдите снова");
    return {claims->sid, claims->uid, claims->usn};
}

void Accounts::set_display_name(const std::string& uid, const std::string& name) {
    if (text::length(name) > MAX_DISPLAY_NAME) throw Refusal(400, "Имя слишком длинное");
    if (!database_.change("UPDATE accounts SET display_name = ? WHERE id = ?", name, uid))
        throw Refusal(404, "Нет такого игрока");
}

Task<> Accounts::change_password(Session session, std::string old_password, std::string new_password,
                                 std::string network) {
    check_password(new_password);
    auto line = turn_of(std::move(network));
    const OneByOne::Turn turn = co_await std::move(line);
    for (const Tries* const tries : {&visits_, &tries_}) tries->check(session.uid);
    std::string hashed;
    {
        Rows account = database_.ask("SELECT password FROM accounts WHERE id = ?", session.uid);
        account.next();
        hashed = account.text(0);
    }
    if (!co_await is_password(std::move(old_password), hashed)) {
        tries_.count(session.uid);
        throw Refusal(401, "Неверный текущий пароль");
    }
    tries_.forget(session.uid);
    visits_.count(session.uid);

    const std::string changed = co_await hash(std::move(new_password));
    std::vector<std::string> ended;
    Transaction change(database_, Database::Safety::now);
    // Only in place of the password that was checked: another device may have been quicker.
    if (!database_.change("UPDATE accounts SET password = ? WHERE id = ? AND password = ?", changed,
                          session.uid, hashed))
        throw Refusal(401, "Неверный текущий пароль");
    {
        Rows others = database_.ask("DELETE FROM sessions WHERE account = ? AND id != ? RETURNING id",
                                    session.uid, session.id);
        while (others.next()) ended.push_back(others.text(0));
    }
    change.commit();
    for (const std::string& other : ended) session_ended(other);
}

SignedIn Accounts::open_session(const std::string& uid, const std::string& name) {
    const Session session{unique_id(), uid, name};
    const std::string secret = base64::encode_url(digest::random_bytes(32));
    const std::string refresh = digest::hex(digest::sha256(secret));
    database_.change("INSERT INTO sessions(id, account, refresh, ends) VALUES(?, ?, ?, ?)", session.id, uid,
                     refresh, now() + rules_.session_lasts);
    return tokens_of(session, secret);
}

/// Makes room for a new one. Those whose time is over go as well, whosever they were.
void Accounts::end_old_sessions(const std::string& uid) {
    database_.change("DELETE FROM sessions WHERE ends < ?", now());
    std::vector<std::string> ended;
    {
        Rows old = database_.ask(
            "DELETE FROM sessions WHERE id IN "
            "(SELECT id FROM sessions WHERE account = ? ORDER BY ends DESC LIMIT -1 OFFSET ?) RETURNING id",
            uid, rules_.sessions - 1);
        while (old.next()) ended.push_back(old.text(0));
    }
    for (const std::string& session : ended) session_ended(session);
}

/// Clients read in both tokens how long they last. The refresh token ends in a secret, not in a signature:
/// nothing else of it counts here.
SignedIn Accounts::tokens_of(const Session& session, const std::string& secret) const {
    SessionClaims claims{session.id, session.uid, session.name, now(), now() + rules_.token_lasts};
    std::string token = session_token::sign(claims, session_key_);
    claims.exp = now() + rules_.session_lasts;
    return {.token = std::move(token), .refresh_token = session_token::readable(claims) + "." + secret};
}

/// Passwords take long, and all work on them begins here: whatever some networks want without pause, others
/// only wait until a thread is free.
Task<OneByOne::Turn> Accounts::turn_of(std::string network) {
    if (turns_.waiting(network) >= LINE) throw Refusal::busy();
    return turns_.begin(std::move(network));
}

Task<bool> Accounts::is_password(std::string password, std::string hashed) {
    std::function<std::string()> work = [password, hashed] {
        return std::string(passwords::matches(password, hashed) ? "yes" : "");
    };
    const std::string answer = co_await workers_.run(std::move(work));
    co_return !answer.empty();
}

Task<std::string> Accounts::hash(std::string password) {
    const int cost = rules_.password_cost;
    std::function<std::string()> work = [password, cost] { return passwords::hash(password, cost); };
    co_return co_await workers_.run(std::move(work));
}
