#pragma once

#include <algorithm>

/// How the chat shares its room, in units of the canvas.
namespace chat_sizes {

inline constexpr double MARGIN = 16;
inline constexpr double ROOMS = 300;  ///< the list of rooms
inline constexpr double BESIDE_ROOMS = 14;
inline constexpr double BAR = 22;  ///< free for the feed's scroll bar

inline double panel_width(double screen) { return std::max(900.0, 0.7 * screen); }

}  // namespace chat_sizes
