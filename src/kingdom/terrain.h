#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/geometry.h"
#include "base/id.h"
#include "content/kinds.h"

/// An opening through which armies on foot cross a line: a bridge over a river, a pass through a ridge or a
/// gate of the rings.
struct Bridge {
    Vec2 p;     ///< its middle, on the line
    Vec2 a, b;  ///< its ends; those of a gate are the inner and the outer one
    Id id;
    std::optional<GateKind> kind;  ///< none: an ordinary bridge or pass
};

/// A river, a ridge or a wall. Armies on foot cross it at its bridges only.
struct WaterLine {
    std::vector<Vec2> points;  ///< a closed line repeats its first point at the end
    std::vector<Bridge> bridges;
    bool closed = false;
    bool ridge = false;  ///< rock instead of water
    bool wall = false;
    std::vector<Vec2> gaps;  ///< where rivers cut through the ridge
    std::string name;
};

/// The zones of a ring map, by the numbers under which objects are stored.
enum Zone : int { THRONE = 0, RING_I = 1, RING_II = 2, RING_III = 3 };

/// An opening in one of the three rings.
struct GateSpec {
    Id id;
    GateKind sub = GateKind::pass1;
    std::string name;
    Vec2 p, a, b;      ///< as its bridge has them
    double angle = 0;  ///< seen from the centre, in degrees
    int zone_in = 0, zone_out = 0;
};

/// The shape of one kingdom, which follows from its seed, side and version alone.
struct Terrain {
    std::vector<WaterLine> lines;  ///< the rivers, then the ridges
    std::size_t river_count = 0;

    // Only ring maps have these.
    std::vector<GateSpec> gates;
    Vec2 center;
    /// How far the corners of the three rings are from the centre, at equal angles from the x axis on.
    std::vector<double> throne, venets, ridge;

    std::span<const WaterLine> rivers() const { return std::span(lines).first(river_count); }
    std::span<const WaterLine> ridges() const { return std::span(lines).subspan(river_count); }
    bool is_ring() const { return !ridge.empty(); }
};
