/*
 * Ties the names "logout" and "password" to the functions that fill those windows.
 */
#pragma once

#include "screens/shell/window_layer.h"

void logout_window(Body& body);
void password_window(Body& body);

namespace window {

inline constexpr WindowKind logout{"logout", &logout_window};
inline constexpr WindowKind password{"password", &password_window};

}  // namespace window
