#pragma once

#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/city/speedups.h"
#include "game/city/troops.h"

/// What a player can do. On a kingdom's client a call travels to the server, and is tried here meanwhile. The
/// server accepts only what also stands in the list of `dispatch`.
namespace action {

inline constexpr Action collect{"collect", &rules::collect, nullptr, std::tuple{false}};
inline constexpr Action collect_all{"collect_all", &rules::collect_all};
inline constexpr Action start_upgrade{"start_upgrade", &rules::start_upgrade};
inline constexpr Action use_speedup{"use_speedup", &rules::use_speedup};
inline constexpr Action free_finish{"free_finish", &rules::free_finish};
inline constexpr Action start_train{"start_train", &rules::start_train};
inline constexpr Action start_heal{"start_heal", &rules::start_heal};
inline constexpr Action start_research{"start_research", &rules::start_research};

}  // namespace action

/// Runs what a player's client has called. Nothing when there is no such action, or the arguments make no
/// sense.
std::optional<ActionResult> dispatch(GameState& state, std::string_view method, std::string_view arguments);
