#pragma once

#include <memory>

#include "engine/containers.h"

// The grounds on which the HUD writes.

/// Behind a number of the upper edge.
std::unique_ptr<Panel> hud_plaque(std::unique_ptr<Control> content, double min_w);

/// Behind lists and tasks: dark, and a little transparent.
Style hud_box(const Colour& border, double border_width = 2);
