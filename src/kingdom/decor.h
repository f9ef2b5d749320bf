#pragma once

#include "base/geometry.h"

/// A piece of scenery that nobody can touch: some trees, or a mountain.
struct Decor {
    Vec2 at;
    double scale = 1;
    bool mountain = false;
};
