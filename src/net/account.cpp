#include "net/account.h"

#include "base/clock.h"
#include "base/format.h"
#include "base/hash.h"
#include "base/log.h"
#include "base/settings_file.h"
#include "base/text.h"
#include "net/login.h"

namespace {

constexpr std::int64_t LASTS_AT_LEAST = 600;  ///< seconds; a session that ends sooner is renewed first

struct Credentials {
    std::string email, password;
    static constexpr Fields fields{field("email", &Credentials::email),
                                   field("password", &Credentials::password)};
};
struct Tokens {
    std::string token, refresh;
    static constexpr Fields fields{field("token", &Tokens::token), field("refresh_token", &Tokens::refresh)};
};
struct RefreshCall {
    std::string token;
    static constexpr Fields fields{field("token", &RefreshCall::token)};
};
struct LogoutCall {
    std::string token, refresh;
    static constexpr Fields fields{field("token", &LogoutCall::token),
                                   field("refreshToken", &LogoutCall::refresh)};
};
struct PasswordCall {
    std::string before, after;
    static constexpr Fields fields{field("old", &PasswordCall::before), field("new", &PasswordCall::after)};
};
struct NameCall {
    std::string name;
    static constexpr Fields fields{field("display_name", &NameCall::name)};
};

std::int64_t now() { return static_cast<std::int64_t>(clocks::device()); }

SessionClaims claims_of(const std::string& token) {
    return session_token::peek(token).value_or(SessionClaims{});
}

Net::AccountAnswer refused(std::string error, Net::AccountAnswer::About about) {
    Net::AccountAnswer answer;
    answer.error = std::move(error);
    answer.about = about;
    return answer;
}

Net::AccountAnswer unreachable() {
    Net::AccountAnswer answer;
    answer.error = "Нет связи с сервером";
    answer.no_connection = true;
    return answer;
}

Net::AccountAnswer accepted(bool is_new = false) {
    Net::AccountAnswer answer;
    answer.ok = true;
    answer.is_new = is_new;
    return answer;
}

/// Whether a refusal is about the password, and not about the session or the login.
bool names_password(const std::string& why) {
    const std::string words = text::lower(why);
    return words.find("парол") != std::string::npos || words.find("password") != std::string::npos;
}

}  // namespace

Account::Account(Wire& wire, KingdomHost host, std::string file) : wire_(wire), host_(std::move(host)) {
    use_file(std::move(file));
}

void Account::use_file(std::string file) {
    file_ = std::move(file);
    const SettingsFile settings(file_);
    const auto text = [&](const char* key) { return settings.text("auth", key); };
    kept_ = {text("token"),
             text("refresh"),
             text("uid"),
             text("name"),
             text("login"),
             text("cut"),
             settings.whole("auth", "cut_iat", 0)};
    const bool is_of_device = settings.has("auth", "device") || settings.has("auth", "slot");
    if (is_of_device || (has_session() && settings.whole("auth", "acc", 0) != 1)) {
        logs::info("вход по устройству стёрт — нужен аккаунт");
        forget();
    }
}

void Account::save() const {
    SettingsFile settings(file_);
    const auto set = [&](const char* key, const std::string& value) {
        if (value.empty())
            settings.remove("auth", key);
        else
            settings.set_text("auth", key, value);
    };
    set("token", kept_.token);
    set("refresh", kept_.refresh);
    set("uid", kept_.uid);
    set("cut", kept_.cut);
    if (kept_.cut.empty())
        settings.remove("auth", "cut_iat");
    else
        settings.set_whole("auth", "cut_iat", kept_.cut_iat);
    if (!kept_.token.empty()) settings.set_whole("auth", "acc", 1);
    if (!kept_.login.empty()) settings.set_text("auth", "login", kept_.login);
    settings.set_text("auth", "name", kept_.display);
    settings.set_text("app", "mode", "online");
    for (const char* const old : {"device", "slot"}) settings.remove("auth", old);
    try {
        settings.save();
    } catch (const std::exception& error) {
        logs::warning("{}", error.what());  // he plays on, and signs in again next time
    }
}

int Account::lock_left(const std::string& login) const {
    const auto tries = tries_.find(login::norm_login(login));
    return tries == tries_.end()
               ? 0
               : static_cast<int>(std::max<std::int64_t>(0, tries->second.locked_until - now()));
}

Task<BackendAnswer> Account::authenticate(std::string login, std::string password, bool creates) {
    const Credentials credentials{login + "@login.tarvelia", std::move(password)};
    std::string path = "/v2/account/authenticate/email?create=" + std::string(creates ? "true" : "false") +
                       "&username=" + http::encode(login);
    return ask_for_tokens(std::move(path), json::text(credentials, Form::wire));
}

Task<BackendAnswer> Account::ask_for_tokens(std::string path, std::string body) {
    auto asked = backend_client::ask(wire_, host_, "POST", std::move(path), std::move(body), {});
    BackendAnswer answer = co_await std::move(asked);
    if (answer.ok() && answer.read<Tokens>().token.empty()) co_return BackendAnswer::lost();
    co_return answer;
}

Task<Account::Answer> Account::sign_up(std::string login, std::string password) {
    login = login::norm_login(login);
    if (auto problem = login::login_problem(login); !problem.empty())
        co_return refused(std::move(problem), Answer::About::login);
    if (auto problem = login::password_problem(password); !problem.empty())
        co_return refused(std::move(problem), Answer::About::password);

    auto asked = authenticate(login, password, true);
    const BackendAnswer answer = co_await std::move(asked);
    if (answer.ok()) {
        take(answer, login, true);
        co_return accepted(true);
    }
    if (answer.is_lost() && answer.status != 500) {
        tries_[login].may_exist = true;
        co_return unreachable();
    }
    if (answer.status != 409 && answer.status != 500) co_return refusal(answer, login);
    if (tries_[login].may_exist) {
        // It may be his own, from a try whose answer never came.
        auto asked_again = sign_in(login, password);
        Answer known = co_await std::move(asked_again);
        if (known.ok || known.no_connection) co_return known;
    }
    co_return refused("Логин занят — придумайте другой", Answer::About::login);
}

Task<Account::Answer> Account::sign_in(std::string login, std::string password) {
    login = login::norm_login(login);
    if (auto problem = login::login_problem(login); !problem.empty())
        co_return refused(std::move(problem), Answer::About::login);
    if (const int left = lock_left(login)) co_return refused(login::lock_text(left), Answer::About::password);
    if (password.empty()) co_return refused("Введите пароль", Answer::About::password);

    auto asked = authenticate(login, std::move(password), false);
    const BackendAnswer answer = co_await std::move(asked);
    if (answer.is_lost()) co_return unreachable();
    if (!answer.ok()) co_return refusal(answer, login);
    take(answer, login, false);
    co_return accepted();
}

Account::Answer Account::refusal(const BackendAnswer& answer, const std::string& login) {
    using About = Answer::About;
    switch (answer.status) {
        case 400:
            return names_password(answer.error) ? refused(login::password_problem(""), About::password)
                                                : refused(login::login_problem(""), About::login);
        case 401: {
            const int fails = ++tries_[login].fails;
            if (fails >= login::MAX_FAILS) return lock(login);
            return refused(login::fail_text(fails), About::password);
        }
        case 403:
            return refused("Вход только по логину и паролю. Обновите игру", About::none);
        case 404: {
            Answer unknown = refused("Нет такого логина. Создать аккаунт?", About::login);
            unknown.no_login = true;
            return unknown;
        }
        case 429: {
            Answer locked = lock(login);
            if (answer.error.find("регистрац") != std::string::npos) locked.error = answer.error;
            return locked;
        }
        default:
            return refused(answer.error, About::none);
    }
}

Account::Answer Account::lock(const std::string& login) {
    tries_[login].fails = 0;
    tries_[login].locked_until = now() + login::LOCK_S;
    return refused(login::lock_text(login::LOCK_S - 1), Answer::About::password);
}

void Account::take(const BackendAnswer& answer, const std::string& login, bool is_new) {
    const Tokens tokens = answer.read<Tokens>();
    kept_.token = tokens.token;
    if (!tokens.refresh.empty()) kept_.refresh = tokens.refresh;
    if (kept_.display.empty() || login != kept_.login || is_new) kept_.display = login;
    if (kept_.cut != login) kept_.cut.clear(), kept_.cut_iat = 0;
    kept_.login = login;
    kept_.uid = claims_of(kept_.token).uid;
    tries_.erase(login);
    save();
}

bool Account::is_stale() const {
    return owes_cut() && kept_.cut_iat > 0 && !kept_.token.empty() &&
           claims_of(kept_.token).iat <= kept_.cut_iat;
}

bool Account::is_good() const {
    return !kept_.token.empty() && claims_of(kept_.token).exp > now() + LASTS_AT_LEAST && !is_stale();
}

Task<Account::Session> Account::renew() {
    if (is_good()) co_return Session::good;
    if (kept_.refresh.empty()) co_return Session::over;
    if (!is_renewing_) renewing_ = refresh();  // one for all who ask meanwhile
    if (is_renewing_) co_await renewed_.next();
    co_return renewed_as_;
}

Task<> Account::refresh() {
    is_renewing_ = true;
    auto asked = ask_refresh();
    renewed_as_ = co_await std::move(asked);
    is_renewing_ = false;
    renewed_.come();
}

Task<Account::Session> Account::ask_refresh() {
    const RefreshCall call{kept_.refresh};
    auto asked = ask_for_tokens("/v2/account/session/refresh", json::text(call, Form::wire));
    const BackendAnswer answer = co_await std::move(asked);
    if (kept_.refresh != call.token)
        co_return is_good() ? Session::good : Session::over;  // he has signed in anew
    if (answer.is_lost()) co_return Session::unreachable;
    if (!answer.ok()) {
        forget();
        co_return Session::over;
    }
    take(answer, kept_.login, false);
    co_return Session::good;
}

Task<BackendAnswer> Account::ask(std::string method, std::string path, std::string body) {
    for (bool is_last = false;; is_last = true) {
        auto renewing = renew();
        switch (co_await std::move(renewing)) {
            case Session::good:
                break;
            case Session::unreachable:
                co_return BackendAnswer::lost();
            case Session::over:
                co_return BackendAnswer{401, {}, "Сессия закончилась — войдите снова"};
        }
        const std::string token = kept_.token;
        auto asked = backend_client::ask(wire_, host_, method, path, body, token);
        BackendAnswer answer = co_await std::move(asked);
        if (answer.status != 401 || names_password(answer.error) || is_last) co_return answer;
        if (kept_.token == token) distrust();  // however long it should have lasted
    }
}

Task<Account::Answer> Account::change_password(std::string old_one, std::string new_one) {
    using About = Answer::About;
    if (auto problem = login::password_problem(new_one); !problem.empty())
        co_return refused(std::move(problem), About::new_password);

    const std::string login = kept_.login;
    const PasswordCall call{std::move(old_one), new_one};
    // The backend's own functions take their arguments as a text within the text.
    auto asked = ask("POST", "/v2/rpc/acc_password", json::text(json::text(call, Form::wire), Form::wire));
    const BackendAnswer answer = co_await std::move(asked);
    if (answer.is_lost()) {
        finding_out_ = find_out(login, std::move(new_one));
        co_return unreachable();
    }
    if (answer.ok()) {
        finding_out_.end();
        expect_cut();
        // Without an answer the session is renewed with the next request.
        auto signing_in = use_password(login, std::move(new_one));
        co_await std::move(signing_in);
        co_return accepted();
    }
    const bool is_wrong = answer.status == 401 && names_password(answer.error);
    if (is_wrong && !finding_out_.done()) {
        // An earlier try may have changed it, although its answer never came.
        auto signing_in = use_password(login, std::move(new_one));
        const BackendAnswer signed_in = co_await std::move(signing_in);
        if (signed_in.ok()) {
            finding_out_.end();
            co_return accepted();
        }
    }
    if (is_wrong) co_return refused("Неверный текущий пароль", About::old_password);
    if (answer.status == 429) co_return refused(login::lock_text(login::LOCK_S - 1), About::old_password);
    if (answer.status == 400) co_return refused(login::password_problem(""), About::new_password);
    co_return refused(answer.error, About::none);
}

/// Goes on with the new password, if it holds.
Task<BackendAnswer> Account::use_password(std::string login, std::string password) {
    auto asked = authenticate(login, std::move(password), false);
    BackendAnswer answer = co_await std::move(asked);
    if (answer.ok()) {
        expect_cut();
        take(answer, login, false);
    }
    co_return answer;
}

/// Nobody knows whether the password has changed: the new one tells, once somebody answers.
Task<> Account::find_out(std::string login, std::string password) {
    constexpr int TOO_OFTEN = 429;
    for (std::size_t tries = 0;; ++tries) {
        auto pause = wire_.pause(retry_pause(tries));
        co_await std::move(pause);
        auto signing_in = use_password(login, password);
        const BackendAnswer answer = co_await std::move(signing_in);
        if (answer.is_lost() || answer.status == TOO_OFTEN) continue;
        if (answer.ok()) changed_unheard();
        co_return;
    }
}

void Account::expect_cut() {
    kept_.cut = kept_.login;
    kept_.cut_iat = claims_of(kept_.token).iat;
    save();
}

void Account::confirm_cut() {
    kept_.cut.clear();
    kept_.cut_iat = 0;
    save();
}

void Account::logout() {
    if (!kept_.token.empty()) {
        const LogoutCall call{kept_.token, kept_.refresh};
        const auto tell = [](Task<BackendAnswer> asked) -> Task<> { co_await std::move(asked); };
        unheeded_.add(tell(backend_client::ask(wire_, host_, "POST", "/v2/session/logout",
                                               json::text(call, Form::wire), kept_.token)));
    }
    kept_.display.clear();
    forget();
}

void Account::forget() {
    finding_out_.end();
    kept_.token.clear();
    kept_.refresh.clear();
    kept_.uid.clear();
    save();
}

void Account::rename(const std::string& name) {
    if (name.empty() || name == kept_.display) return;
    kept_.display = name;
    save();
    const auto tell = [](Task<BackendAnswer> asked) -> Task<> { co_await std::move(asked); };
    unheeded_.add(tell(ask("PUT", "/v2/account", json::text(NameCall{name}, Form::wire))));
}

void Account::pretend(const std::string& name, const std::string& key) {
    const std::uint64_t number = hash::add(0, std::string_view(name)) % 1'000'000'000'000;
    kept_.display = name;
    kept_.uid = fmt::format("dddddddd-0000-0000-0000-{:012}", number);
    kept_.token =
        session_token::sign({.sid = {}, .uid = kept_.uid, .usn = name, .iat = 0, .exp = now() + 86400}, key);
}
