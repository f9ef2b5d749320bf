#pragma once

#include "screens/shell/window_layer.h"

void alliance_window(Body& body);
void rally_window(Body& body, Id target);
void garrison_window(Body& body, Id site);
void send_goods_window(Body& body, Id ally, std::string name);

namespace window {

/// The player's alliance; without one, those that he can join.
inline constexpr WindowKind alliance{"alliance", &alliance_window};
/// He calls his allies together against something on the map.
inline constexpr WindowKind rally{"rally", &rally_window};
/// Soldiers for what his alliance holds.
inline constexpr WindowKind garrison{"garrison", &garrison_window};
/// A cart for an ally, whose name is that.
inline constexpr WindowKind send_goods{"send_goods", &send_goods_window};

}  // namespace window
