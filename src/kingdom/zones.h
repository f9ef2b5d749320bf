#pragma once

#include <cstdint>
#include <vector>

#include "base/geometry.h"
#include "content/kinds.h"

/// The zones of a ring map, by the numbers under which objects are stored: the throne in the middle, then
/// ring III, II and I outwards.
enum Zone : int { THRONE = 0, RING_I = 1, RING_II = 2, RING_III = 3 };

/// One of the three closed lines around the centre of a ring map. Its corners stand at equal angles, from the
/// x axis on; all points are relative to the centre.
class Ring {
  public:
    Ring() = default;
    explicit Ring(std::vector<Vec2> corners);

    bool empty() const { return corners_.empty(); }
    const std::vector<Vec2>& corners() const { return corners_; }

    /// A point on the ring itself is outside.
    bool encloses(Vec2 point) const;

    /// Where the ring lies in the direction of an angle, and how the line runs there.
    struct Spot {
        Vec2 point, along;
    };
    Spot at_angle(double angle) const;

  private:
    struct Side {
        Vec2 from, to;
    };
    Side side_at(double angle) const;

    std::vector<Vec2> corners_;
    double near_ = 0, far_ = 0;  ///< all of the ring lies between these distances
};

/// Which zone and which race's land a point of a ring map belongs to.
class Zones {
  public:
    /// A border between lands: it follows a river that runs outwards, or is a straight ray where there is
    /// none.
    class Border {
      public:
        explicit Border(double degrees) : ray_(Vec2::at_angle(math::to_radians(degrees))) {}
        /// The river's points are relative to the centre too.
        explicit Border(const std::vector<Vec2>& river);
        /// Where the border is at that distance from the centre, or at least in which direction.
        Vec2 at_distance(double distance) const;

      private:
        struct Point {
            Vec2 at;
            double distance = 0;
            double reach = 0;  ///< the greatest distance so far
        };
        Vec2 ray_;
        std::vector<Point> river_;
        std::vector<std::uint16_t> ends_;  ///< by whole distance, the first point that reaches it
    };
    /// The land from one border, clockwise as the player sees it, to another.
    struct Sector {
        Race race = Race::none;
        std::size_t from = 0, to = 0;  ///< places in `borders`
    };

    Vec2 center;
    Ring throne, venets, ridge;
    std::vector<Border> borders;
    std::vector<Sector> sectors;

    Zone zone_of(Vec2 point) const;
    /// Only rings I and II are divided among the races.
    Race sector_of(Vec2 point) const;
};
