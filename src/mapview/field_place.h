#pragma once

#include <unordered_map>

#include "game/march/sides.h"
#include "mapview/land.h"

/// Where fights between armies are drawn. They meet anywhere; their soldiers need open ground, and don't
/// stand in rivers or on roofs.
class FieldPlaces {
  public:
    explicit FieldPlaces(const MapLand& land) : land_(land) {}

    /// The middle between both sides, in cells, for a fight at a place with these slots around it.
    Vec2 of(Vec2 place, std::span<const FightSlot> slots, double ring);

  private:
    Vec2 find(Vec2 wished) const;

    const MapLand& land_;
    std::unordered_map<std::uint64_t, Vec2> known_;
};

/// An army whose soldiers are seen one by one looks for a place to stand. All places are in cells.
struct StandSearch {
    Vec2 wished;                   ///< where it really is
    Vec2 from;                     ///< where it is seen: it walks over from there, straight and dry-shod
    std::span<const Vec2> others;  ///< where others like it stand
    bool fights = false;           ///< it needs room for its enemy, too
};
/// The free place that is nearest to the wished one, or that one itself when there is none.
Vec2 free_stand(const MapLand& land, const StandSearch& search);
