#pragma once

#include <unordered_map>

#include "game/march/sides.h"
#include "mapview/land.h"

/// Where fights between armies are drawn. They meet anywhere; their soldiers need open ground, and don't
/// stand in rivers or on roofs.
class FieldPlaces {
  public:
    explicit FieldPlaces(const MapLand& land) : land(land) {}

    /// The middle between both sides, in cells, for a fight at a place with these slots around it.
    Vec2 of(Vec2 place, std::span<const FightSlot> slots, double ring);

  private:
    Vec2 find(Vec2 wished) const;

    const MapLand& land;
    std::unordered_map<std::uint64_t, Vec2> known;
};
