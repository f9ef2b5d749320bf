#pragma once

#include <optional>

#include "engine/particles.h"
#include "screens/city/sprite.h"

namespace city {

/// The smoke of a building that has a chimney, or the magic of the mages' tower; nothing for others.
std::optional<Particles> chimney_smoke(BuildingId key, const CitySprite& building, Item& layer);

}  // namespace city
