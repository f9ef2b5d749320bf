#pragma once

#include "content/ids.h"
#include "game/queues.h"
#include "screens/shell/window_layer.h"

void building_window(Body& body, BuildingId key);

namespace window {

inline constexpr WindowKind building{"building", &building_window};

/// Some work, and what finishes it sooner. The building is the one that is built or that trains.
inline constexpr WindowKind<QueueKind, BuildingId> speedup{"speedup"};

inline constexpr WindowKind<> quests{"quests"};
inline constexpr WindowKind<> daily{"daily"};
inline constexpr WindowKind<> settings{"settings"};

}  // namespace window
