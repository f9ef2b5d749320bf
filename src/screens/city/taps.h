#pragma once

#include <optional>
#include <span>

#include "screens/city/sprite.h"

/// What the quest guide points at.
struct CityGuide {
    BuildingId building;
    std::optional<Vec2> arrow;  ///< its tip on the screen, while the arrow is seen
    bool collects = false;      ///< the building's bubble is meant
};

namespace city {

/// A building where it stands, or would stand.
struct Standing {
    BuildingId key;
    const CitySprite* sprite;  ///< hidden until it is built
};

/// The building that a tap on a point of the world means; empty on open ground.
BuildingId tapped(Vec2 w, std::span<const Standing> buildings, BuildingId guided = {}, bool on_arrow = false);

/// Whether a point of the screen lies on the guide's arrow.
bool on_guide(const std::optional<CityGuide>& guide, Vec2 on_screen);

}  // namespace city
