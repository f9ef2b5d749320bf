#pragma once

#include <span>

#include "content/kinds.h"
#include "engine/colour.h"

namespace city {

/// What differs between the cities of the races, beside their buildings, walls and people.
struct RaceLook {
    const char* ground;  ///< a texture of `assets/sprites/bg/`
    Colour plaza_tint;
    Colour light, dark;  ///< patches on the ground
    Colour flag;
    double tower_scale;
    // Pictures of `assets/sprites/city/`; one that stands twice comes twice as often.
    std::span<const char*const> inner, outer;  ///< trees and stones on both sides of the wall
};

const RaceLook& look_of(Race race);

}  // namespace city
