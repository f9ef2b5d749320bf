#pragma once

#include <array>

#include "paint/brush.h"

namespace paint {

/// Its foot stands at (foot_x, foot_y).
struct Sprite {
    Canvas paint;
    float foot_x = 0, foot_y = 0;
    Grid<float> shadow;  ///< on the ground below its foot; begins with the same column
};

/// Colours from the deepest shade to the glint.
struct Ramp {
    Tone deep, shade, light, glint;
    Tone at(float v) const {
        if (v < 0.33f) return mix(deep, shade, smooth(0.05f, 0.33f, v));
        if (v < 0.68f) return mix(shade, light, smooth(0.36f, 0.66f, v));
        return mix(light, glint, smooth(0.70f, 0.98f, v));
    }
};

/// Trees, bushes, reeds and stones, painted once and set down thousands of times.
struct Sprites {
    enum Kind {
        OAK,
        LIME,
        AMBER,
        SILVER,
        BLOSSOM,
        ACACIA,
        OLIVE,
        RUST,
        FIR,  ///< from here on they have needles
        BLUE_FIR,
        SNOW_FIR,
        BUSH,  ///< from here on they are no trees
        DRY_BUSH,
        SNOW_BUSH,
        GOLD_FLOWERS,
        RED_FLOWERS,
        BLUE_FLOWERS,
        REEDS,
        STONE,
        DEAD,
        KINDS
    };
    static constexpr int EACH = 10;
    std::array<std::vector<Sprite>, KINDS> all;  ///< each kind from small to large

    /// `px` is the number of pixels to a cell.
    explicit Sprites(int px);
};

}  // namespace paint
