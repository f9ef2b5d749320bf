#pragma once

#include <string>
#include <string_view>

/// Adds to the items of a list, without its brackets.
inline void add_item(std::string& list, std::string_view item) {
    if (!list.empty()) list += ',';
    list += item;
}
