#pragma once

#include <string>

#include "engine/control.h"
#include "engine/theme.h"

namespace UI {

/// The sprites of a button: "blue", "green", "red", "gold" or "grey".
Theme::PerState<Style> skin(const std::string& kind);

/// For controls that may be lower than their background's picture: its squeezed middle would be read from
/// smaller, blurred copies.
void keep_edges_sharp(Control& c);

}  // namespace UI
