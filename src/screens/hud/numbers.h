#pragma once

#include <memory>
#include <string>

#include "engine/label.h"

/// An amount, short enough for the HUD: "99 999", "123К", "12,3М".
std::string hud_num(double value);

/// A label for such a number. It keeps its width while the number changes.
std::unique_ptr<Label> hud_number(double size, const Colour& colour);
