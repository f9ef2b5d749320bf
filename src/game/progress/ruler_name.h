#pragma once

#include <string>
#include <string_view>

// What a ruler may be called.

inline constexpr int RULER_NAME_MIN = 3, RULER_NAME_MAX = 16;  ///< characters

namespace rules {

/// Why not; "" for a good name.
std::string name_check(std::string_view name);
/// The form that two names share when people would take them for the same.
std::string name_norm(std::string_view name);

}  // namespace rules
