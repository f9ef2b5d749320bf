#pragma once

#include <array>
#include <optional>

#include "base/record.h"
#include "screens/shell/window_layer.h"

/// The lists of the kingdom's best, as its server calls them.
enum class Ranking : std::uint8_t { power, kp, th, apower, akp, arena, event };
template <>
inline constexpr auto names_of<Ranking> = std::array{"power", "kp", "th", "apower", "akp", "arena", "event"};

namespace window {

/// Who leads the kingdom. Without a list, what was shown last.
inline constexpr WindowKind<std::optional<Ranking>> ranks{"ranks"};

}  // namespace window
