#pragma once

#include "kingdom/terrain.h"

/// What covers the ground of a kingdom of rings.
enum class SoilKind : std::uint8_t { grass, dry, basalt };

inline SoilKind soil_at(const Terrain& terrain, Vec2 cell) {
    switch (terrain.zones.zone_of(cell)) {
        case RING_III:
            return SoilKind::basalt;
        case RING_I:
        case RING_II:
            return terrain.zones.sector_of(cell) == Race::orcs ? SoilKind::dry : SoilKind::grass;
        default:
            return SoilKind::grass;
    }
}
