#pragma once

#include <string_view>

#include "engine/item.h"

namespace UI {

/// What a march does now ("fight", "work", "back", …), as a sign around `c` that fits a disc of radius 9.
void phase_glyph(Item& ci, Vec2 c, std::string_view ph);

}  // namespace UI
