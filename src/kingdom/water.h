#pragma once

#include <cstdint>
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

/// The lines of a map, found by place. "Water" means rivers and ridges alike.
class Water {
  public:
    /// So far a river's bridge reaches to either side, and so near marches come to water and rock.
    static constexpr double BANK = 1.8;
    static constexpr double NONE = 1e9;  ///< a distance to what does not exist

    explicit Water(std::span<const WaterLine> lines);

    /// How far the nearest line is, or `within` when none is nearer. Short ranges are found fast.
    double river_dist(Vec2 p, double within = NONE) const;

    /// How far the nearest bridge is. It counts as longer by `ext` at both ends, where armies approach it.
    double bridge_dist(Vec2 p, double ext = 2) const;

    /// Whether something of that radius leaves the approaches of all bridges free.
    bool bridge_ok(Vec2 p, double radius) const;

    bool crosses(Vec2 a, Vec2 b) const;

    /// Where a leg meets a line.
    struct Crossing {
        Vec2 at;
        std::size_t line = 0;  ///< its place among the lines
        const Bridge* bridge =
            nullptr;  ///< the one that leads across there, if any; it lives as long as this
    };
    /// All of them, from a to b. A line that is met at one of its corners counts once.
    std::vector<Crossing> crossings(Vec2 a, Vec2 b) const;

    /// The bridge, pass or gate on whose deck a point lies, or null.
    const Bridge* bridge_at(Vec2 p) const;

    /// The shortest way that crosses lines only at bridges; the straight one when there is none. It tries
    /// every bridge with every other, so it is meant for small maps.
    std::vector<Vec2> route(Vec2 a, Vec2 b) const;

  private:
    struct Segment {
        Vec2 a, b;
        std::size_t line = 0;
        double distance_squared(Vec2 p) const {
            return (p - geometry::nearest_on_segment(p, a, b)).length_squared();
        }
    };
    /// Calls `look(segment)` for those near the area, some of them twice, until it answers true.
    template <class Look>
    bool any_near(const Rect& area, Look look) const;
    /// The same for those near a leg, which may be long.
    template <class Look>
    bool any_along(Vec2 a, Vec2 b, Look look) const;
    template <class Visit>
    void for_buckets(const Rect& area, Visit visit) const;

    std::vector<Segment> segments_;
    struct Deck {
        Bridge bridge;
        Vec2 along;
    };
    std::vector<Deck> decks_;
    Vec2 corner_;  ///< of the first bucket
    int columns_ = 0, rows_ = 0;
    std::vector<std::uint32_t> starts_;   ///< where the segments of each bucket begin in `members_`
    std::vector<std::uint32_t> members_;  ///< places in `segments_`
};

/// Byte grids of a map, row by row; cell (x, y) stands for that point.
struct WaterMask {
    std::vector<std::uint8_t> solid;  ///< 1: water or rock
    std::vector<std::uint8_t> keep;   ///< 1: before a bridge, where nothing may stand
};

namespace water {

WaterMask water_mask(std::span<const WaterLine> lines, int w, int h);

/// Sets all cells within `r` of the segment to `v`.
void band(std::vector<std::uint8_t>& grid, int w, int h, Vec2 a, Vec2 b, double r, std::uint8_t v);

/// The same for those on the deck of a bridge.
void deck(std::vector<std::uint8_t>& grid, int w, int h, const Bridge& bridge, std::uint8_t v);

}  // namespace water
