#pragma once

#include <string>

#include "engine/material.h"
#include "engine/style.h"

/// What lies behind controls.
namespace UI {

/// A skin: `assets/sprites/ui/<name>.png`, of which the outer `ml` pixels to the left and right and `mt`
/// above and below keep their size.
Style tex_box(const std::string& name, const Colour& mod = WHITE, int ml = 28, int mt = 22);

/// Flat, with a border; one with a border also throws a shadow.
Style box(const Colour& bg, const Colour& border, double radius = 10, double bw = 2, double margin = 12);

/// Shaded from top to bottom, with a light edge and a shadow that hangs `GRAD_SHADOW` below: whoever draws it
/// makes it that much higher than the control.
Style grad_style(const Colour& bg, const Colour& border, int radius = 10, int bw = 2, double margin = 12);
inline constexpr int GRAD_SHADOW = 4;

/// Cuts a picture to the circle inside it. Everybody shares it: take a copy before changing anything.
const Material& circle_mat();

}  // namespace UI
