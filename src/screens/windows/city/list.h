#pragma once

#include "content/ids.h"
#include "game/queues.h"
#include "screens/shell/window_layer.h"

void building_window(Body& body, BuildingId key);
void speedup_window(Body& body, QueueKind kind, BuildingId ref);
void quests_window(Body& body);
void daily_window(Body& body);
void settings_window(Body& body);

namespace window {

inline constexpr WindowKind building{"building", &building_window};

/// Some work, and what finishes it sooner. The building is the one that is built or that trains.
inline constexpr WindowKind speedup{"speedup", &speedup_window};

inline constexpr WindowKind quests{"quests", &quests_window};
inline constexpr WindowKind daily{"daily", &daily_window};
inline constexpr WindowKind settings{"settings", &settings_window};

}  // namespace window
