#pragma once

#include "kingdom/water.h"
#include "kingdom/zones.h"

/// An opening in one of the three rings.
struct GateSpec {
    Id id;
    GateKind sub = GateKind::pass1;
    std::string name;
    Vec2 p, a, b;      ///< as its bridge has them
    double angle = 0;  ///< seen from the centre, in degrees
    Zone zone_in = THRONE, zone_out = THRONE;
};

/// The shape of one kingdom, which follows from its seed, side and version alone.
class Terrain {
  public:
    Terrain(int size, std::vector<WaterLine> rivers, std::vector<WaterLine> ridges);

    int size() const { return size_; }
    /// The rivers, then the ridges.
    std::span<const WaterLine> lines() const { return lines_; }
    std::span<const WaterLine> rivers() const { return lines().first(river_count_); }
    std::span<const WaterLine> ridges() const { return lines().subspan(river_count_); }
    const Water& water() const { return water_; }

    // Only maps of rings have these.
    bool is_ring() const { return !zones.ridge.empty(); }
    std::vector<GateSpec> gates;
    Zones zones;

  private:
    int size_;
    std::vector<WaterLine> lines_;
    std::size_t river_count_;
    Water water_;
};
