#pragma once

#include <map>
#include <optional>
#include <span>

#include "effects/figures.h"

/// The picture of a city under attack. Its walls stand where the picture is solid, and attackers stand before
/// them. All points are seen from the middle of the city, `px` is a pixel of the screen.
class CityWall {
  public:
    /// `area` is what the picture covers.
    CityWall(const Texture& picture, const Rect& area) : picture_(picture), area_(area) {}

    bool is_solid(Vec2 p) const;

    struct Front {
        double r = 0;  ///< how far out the squad stands
        Vec2 w;        ///< where it touches the wall
    };
    /// Nothing where the picture has no solid part in that direction.
    std::optional<Front> front(Vec2 dir, double px) const;

    /// Moves every column of a squad up to the wall, or out of it; `S` is the squad's place, `T` the city's.
    void hug(std::span<BattleFigure> figures, Vec2 S, Vec2 T, Vec2 dir, double px) const;

    /// How far from it each column of a squad stands.
    std::map<int, double> gaps(std::span<const BattleFigure> figures, Vec2 S, Vec2 T, Vec2 dir) const;

    /// How far a figure's feet are from the wall in its direction, below 0 when they stand in it; nothing
    /// when there is no wall.
    std::optional<double> gap(Vec2 ground, Vec2 dir) const;

  private:
    const Texture& picture_;
    Rect area_;
};

/// Where the front row of a squad stands, seen from the squad's place.
inline constexpr double WALL_FRONT = 70 - 18 * 1.6;

/// How far out of their places all who storm a wall are in a blow, from 0 to 1.
double lunge(double t);
/// The light and the splinters where it strikes the wall.
void draw_wall_spark(Item& item, Vec2 w, Vec2 dir, double t, double px);
