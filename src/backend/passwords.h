#pragma once

#include <string>
#include <string_view>

/// Passwords as they are kept: nobody can read them back, and each guess costs time and memory.
namespace passwords {

/// `cost` is the power of two that sets time and memory: 14 takes 16 MB.
std::string hash(std::string_view password, int cost);

bool matches(std::string_view password, std::string_view hashed);

}  // namespace passwords
