#pragma once

#include <vector>

#include "game/march/march.h"
#include "screens/shell/window_layer.h"
#include "screens/windows/army/rally_call.h"

void object_window(Body& body, Id object, std::vector<Id> selected);
void march_window(Body& body, MarchTarget target, MarchKind kind, Vec2 to);
void rally_march_window(Body& body, Id target, RallyCall call);
void scout_window(Body& body, Vec2 cell);
void march_card_window(Body& body, Id march);
void army_window(Body& body);
void reports_window(Body& body);
void report_window(Body& body, Id report);

namespace window {

/// What stands on the map, and the selected marches that could be sent there.
inline constexpr WindowKind object{"object", &object_window};
/// An army is put together, for a target or for a cell.
inline constexpr WindowKind march{"march", &march_window};
/// One for a rally of the alliance.
inline constexpr WindowKind rally_march{"rally_march", &rally_march_window};
/// Scouts for a cell in the fog.
inline constexpr WindowKind scout{"scout", &scout_window};

/// One of the player's marches, and all of them.
inline constexpr WindowKind march_card{"march_card", &march_card_window};
inline constexpr WindowKind army{"army", &army_window};

inline constexpr WindowKind reports{"reports", &reports_window};
inline constexpr WindowKind report{"report", &report_window};

}  // namespace window
