#include "net/login.h"

#include <algorithm>

#include "base/format.h"
#include "base/text.h"

namespace {

constexpr std::size_t LOGIN_FROM = 3, LOGIN_TO = 16;
constexpr int PASSWORD_FROM = 8, PASSWORD_TO = 64;

bool belongs_in_login(char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_'; }

}  // namespace

std::string login::norm_login(std::string_view typed) { return text::lower(text::trim(typed)); }

std::string login::login_problem(std::string_view login) {
    const std::string name = norm_login(login);
    const bool good = name.size() >= LOGIN_FROM && name.size() <= LOGIN_TO &&
                      std::all_of(name.begin(), name.end(), belongs_in_login);
    return good ? "" : "Логин: 3–16 латинских букв, цифр или _";
}

std::string login::password_problem(std::string_view password) {
    const int length = text::length(password);
    return length >= PASSWORD_FROM && length <= PASSWORD_TO ? "" : "Пароль: от 8 до 64 символов";
}

std::string login::fail_text(int fails) {
    constexpr int TELLS_FROM = 3;
    return fails < TELLS_FROM ? WRONG_PASSWORD
                              : text::filled("%s · осталось попыток: %d", WRONG_PASSWORD, MAX_FAILS - fails);
}

std::string login::lock_text(int seconds) {
    return text::filled("%s попыток. Можно через %d:%02d", TOO_MANY, seconds / 60, seconds % 60);
}
