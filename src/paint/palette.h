#pragma once

#include "kingdom/terrain.h"
#include "paint/brush.h"

namespace paint {

/// The colours of one land: meadow in the sun, meadow in hollows, bare soil, and what blooms there. Then how
/// much of it blooms, lies under snow, is dry and cracked, and is strewn with stones.
struct Palette {
    Tone sun, lush, soil, bloom;
    float blooms = 0, frost = 0, parched = 0, stony = 0;
};

Palette palette_of(const Terrain& terrain, Vec2 p);

}  // namespace paint
