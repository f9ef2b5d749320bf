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

/// For somebody who has tried too often and has to wait.
std::string lock_text(int seconds);

}  // namespace login
