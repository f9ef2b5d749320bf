#pragma once

#include "paint/land.h"

namespace paint {

/// One square of the land at work, transparent where only ground is seen. Painters add to it one after
/// another.
struct Tile {
    Tile(const World& of, const Land& around, int x, int y, int cells, int pixels)
        : world(of),
          land(around),
          left(x),
          top(y),
          side(cells),
          px(pixels),
          canvas(cells * px, cells * px),
          shade(cells * px, cells * px),
          foot(cells * px, cells * px, NOTHING) {}

    const World& world;
    const Land& land;
    int left, top, side;  ///< in cells
    int px;               ///< pixels to a cell

    Canvas canvas;
    Grid<float> shade;  ///< how much of the light is taken from the ground, from 0 to 1

    static constexpr float NOTHING = -1e9f;
    /// Where that stands on the ground which covers a pixel, in cells below the tile's top: it hides whoever
    /// is behind it.
    Grid<float> foot;

    /// The place of a pixel's middle, in cells of the kingdom.
    float x_of(int pixel) const { return static_cast<float>(left) + cells(static_cast<float>(pixel) + 0.5f); }
    float y_of(int pixel) const { return static_cast<float>(top) + cells(static_cast<float>(pixel) + 0.5f); }
    float cells(float pixels) const { return pixels / static_cast<float>(px); }
    /// The pixel below a place.
    float column(float x) const { return (x - static_cast<float>(left)) * static_cast<float>(px); }
    float row(float y) const { return (y - static_cast<float>(top)) * static_cast<float>(px); }
    Rect area() const { return Rect::sized(left, top, side, side); }
};

}  // namespace paint
