#pragma once

#include "screens/shell/window_layer.h"

void alliance_window(Body& body);
void rally_window(Body& body, Id target);
void garrison_window(Body& body, Id site);

namespace window {

/// The player's alliance; without one, those that he can join.
inline constexpr WindowKind alliance{"alliance", &alliance_window};
/// He calls his allies together against something on the map.
inline constexpr WindowKind rally{"rally", &rally_window};
/// Soldiers for what his alliance holds.
inline constexpr WindowKind garrison{"garrison", &garrison_window};

}  // namespace window
