#pragma once

#include "screens/city/sprite.h"

namespace city {

/// The shadow that a sprite throws on the ground, to the upper right.
Item cast_shadow(const CitySprite& sprite, Item& layer, double length, double slant);

}  // namespace city
