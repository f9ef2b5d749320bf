#pragma once

#include <charconv>

#include "base/id.h"

/// The number in an id such as "m12"; -1 where there is none, or one that nobody can have reached.
inline int number_in(Id id) {
    constexpr int BEYOND = 1'000'000'000;
    const std::string_view text = id.text();
    int number = -1;
    if (!text.empty()) std::from_chars(text.data() + 1, text.data() + text.size(), number);
    return number < BEYOND ? number : -1;
}
