#pragma once

#include <string>

#include "engine/theme.h"

namespace UI {

/// The sprites of a button: "blue", "green", "red", "gold" or "grey".
Theme::PerState<Style> skin(const std::string& kind);

}  // namespace UI
