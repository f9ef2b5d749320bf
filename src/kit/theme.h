#pragma once

#include <memory>

#include "engine/theme.h"

namespace UI {

/// How all controls look that say nothing else: `controls.set_theme(UI::make_theme())`.
std::shared_ptr<const Theme> make_theme();

}  // namespace UI
