#pragma once

#include <charconv>
#include <cstring>

/// The argument of a tool at that place, or another number where there is none; -1 for what is no number.
inline int number(int count, char** arguments, int place, int otherwise) {
    if (place >= count) return otherwise;
    int value = 0;
    const char* const end = arguments[place] + std::strlen(arguments[place]);
    const auto [stop, error] = std::from_chars(arguments[place], end, value);
    return error == std::errc() && stop == end ? value : -1;
}
