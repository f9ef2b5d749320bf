#pragma once

#include <array>
#include <optional>

#include "protocol/social.h"
#include "screens/shell/window_layer.h"

/// The lists of the kingdom's best, as its server calls them.
enum class Ranking : std::uint8_t { power, kp, th, apower, akp, arena, event };
template <>
inline constexpr auto names_of<Ranking> = std::array{"power", "kp", "th", "apower", "akp", "arena", "event"};

void ranks_window(Body& body, std::optional<Ranking> asked);
void ranked_alliance_window(Body& body, Ranking ranking, RankBoard::Entry alliance);

/// Leads there from another window; whoever plays alone reads that they are to be had in a kingdom.
std::unique_ptr<Button> ranks_button(Body& body, double size, double min_width = 0);

namespace window {

/// Who leads the kingdom. Without a list, what was shown last.
inline constexpr WindowKind ranks{"ranks", &ranks_window};
/// What such a list tells of an alliance.
inline constexpr WindowKind ranked_alliance{"ranked_alliance", &ranked_alliance_window};

}  // namespace window
