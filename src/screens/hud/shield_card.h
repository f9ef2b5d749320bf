#pragma once

#include "screens/shell/window_layer.h"

/// Explains the shield over the city.
void shield_window(Body& body);

namespace window {

inline constexpr WindowKind shield{"shield", &shield_window};

}  // namespace window
