#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/geometry.h"
#include "base/noise.h"
#include "base/picture.h"
#include "engine/colour.h"

/// Pictures in memory: read from assets, resized, generated.
namespace pictures {

/// PNG, JPEG or WebP. What cannot be read throws `std::runtime_error` with the reason.
Picture decode(std::string_view bytes);
Picture load(const std::string& path);

enum class Filter { NEAREST, BILINEAR, CUBIC };
Picture resized(const Picture& picture, int width, int height, Filter filter = Filter::BILINEAR);

/// Colours along a way from 0 to 1, in rising order; between two stops they blend.
struct Stop {
    double at = 0;
    Colour colour;
};
using Gradient = std::vector<Stop>;
Colour colour_at(const Gradient& gradient, double at);

/// Points are shares of the width and height. `linear` runs from `from` to `to`; `radial` spreads around
/// `centre` and ends at the distance of `end`.
Picture linear(int width, int height, const Gradient& gradient, Vec2 from = {0, 0}, Vec2 to = {0, 1});
Picture radial(int width, int height, const Gradient& gradient, Vec2 centre = {0.5, 0.5},
               Vec2 end = {1, 0.5});

/// A square that tiles; the gradient colours the noise from its lowest to its highest point.
Picture noise(int side, const Noise& noise, const Gradient& gradient);

}  // namespace pictures
