#pragma once

#include <vector>

#include "game/march/march.h"
#include "screens/shell/window_layer.h"

void object_window(Body& body, Id object, std::vector<Id> selected);
void march_window(Body& body, MarchTarget target, MarchKind kind, Vec2 to);

namespace window {

/// What stands on the map, and the selected marches that could be sent there.
inline constexpr WindowKind object{"object", &object_window};
/// An army is put together, for a target or for a cell.
inline constexpr WindowKind march{"march", &march_window};
/// Scouts for a cell in the fog.
inline constexpr WindowKind<Vec2> scout{"scout"};

/// One of the player's marches, and all of them.
inline constexpr WindowKind<Id> march_card{"march_card"};
inline constexpr WindowKind<> army{"army"};

inline constexpr WindowKind<> reports{"reports"};
inline constexpr WindowKind<Id> report{"report"};

}  // namespace window
