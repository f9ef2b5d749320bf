#pragma once

#include <vector>

#include "game/march/march.h"
#include "screens/shell/window_layer.h"

namespace window {

/// What stands on the map, and the selected marches that could be sent there.
inline constexpr WindowKind<Id, std::vector<Id>> object{"object"};
/// An army is put together, for a target or for a cell.
inline constexpr WindowKind<MarchTarget, MarchKind, Vec2> march{"march"};
/// Scouts for a cell in the fog.
inline constexpr WindowKind<Vec2> scout{"scout"};

/// One of the player's marches, and all of them.
inline constexpr WindowKind<Id> march_card{"march_card"};
inline constexpr WindowKind<> army{"army"};

inline constexpr WindowKind<> reports{"reports"};
inline constexpr WindowKind<Id> report{"report"};

}  // namespace window
