#pragma once

#include "content/ids.h"
#include "screens/shell/window_layer.h"

// Every window of the client. Its function stands in a file of its own, called like the window:
// `screens/windows/building.cpp` holds `building_window`.

void building_window(Body& body, BuildingId key);
void logout_window(Body& body);
void password_window(Body& body);

namespace window {

inline constexpr WindowKind building{"building", &building_window};
inline constexpr WindowKind logout{"logout", &logout_window};
inline constexpr WindowKind password{"password", &password_window};

// Still to be written. Buttons that lead to them aren't shown; `open` says "Пока недоступно".
inline constexpr WindowKind<> army{"army"};
inline constexpr WindowKind<> quests{"quests"};
inline constexpr WindowKind<> daily{"daily"};
inline constexpr WindowKind<> heroes{"heroes"};
inline constexpr WindowKind<> items{"items"};
inline constexpr WindowKind<> shop{"shop"};
inline constexpr WindowKind<> profile{"profile"};
inline constexpr WindowKind<> reports{"reports"};
inline constexpr WindowKind<Id> report{"report"};
inline constexpr WindowKind<> summon{"summon"};
inline constexpr WindowKind<> settings{"settings"};
inline constexpr WindowKind<> alliance{"alliance"};
inline constexpr WindowKind<> events{"events"};
inline constexpr WindowKind<> rookie{"rookie"};

}  // namespace window
