#pragma once

#include <string>
#include <string_view>

/// What a login and a password have to look like.
namespace login {

/// As it is sent: without blanks around it, in small letters.
std::string norm_login(std::string_view typed);

// What is wrong with them, for the player; "" when nothing is.
std::string login_problem(std::string_view login);
std::string password_problem(std::string_view password);

/// So many wrong passwords, one after the other, lock a login for so many seconds.
inline constexpr int MAX_FAILS = 5, LOCK_S = 60;
/// For somebody who has typed that many.
std::string fail_text(int fails);
/// For somebody who has to wait.
std::string lock_text(int seconds);
/// How these two begin: whoever shows them decides by it when they are over.
inline constexpr const char *WRONG_PASSWORD = "Неверный пароль", *TOO_MANY = "Слишком много";

}  // namespace login
