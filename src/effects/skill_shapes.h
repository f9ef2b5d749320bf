#pragma once

#include "engine/item.h"

/// The shapes of which the looks of skills are made. All lengths are multiplied by `sc`, except radii, and
/// what lies on the ground is drawn flat.
class SkillShapes {
  public:
    SkillShapes(Item& item, double age, double sc) : item(item), age(age), sc(sc) {}

    static constexpr double FLAT = 0.42;

    /// A place on a flat circle.
    static Vec2 on_ground(double angle, double r) {
        const Vec2 way = Vec2::at_angle(angle) * r;
        return {way.x, way.y * FLAT};
    }

    void line(Vec2 from, Vec2 to, const Colour& colour, double width) const {
        item.draw_line(from, to, colour, width * sc, true);
    }
    void circle(Vec2 c, double r, const Colour& colour) const { item.draw_circle(c, r, colour); }
    void polygon(std::initializer_list<Vec2> points, const Colour& colour) const {
        item.draw_colored_polygon(std::span(points.begin(), points.size()), colour);
    }
    void polyline(std::span<const Vec2> points, const Colour& colour, double width) const {
        item.draw_polyline(points, colour, width * sc, true);
    }
    void closed(std::span<const Vec2> points, const Colour& colour, double width) const;
    /// A line whose width changes: `width` gives that of its i-th part.
    template <class Width>
    void brush(std::span<const Vec2> points, const Colour& colour, Width width) const {
        constexpr double OVERLAP = 0.15;  ///< of the width, so that no bend gapes
        for (std::size_t i = 0; i + 1 < points.size(); ++i) {
            const Vec2 from = points[i], to = points[i + 1];
            line(from, to + (to - from).normalised() * (OVERLAP * width(i) * sc), colour, width(i));
        }
    }

    void glow(Vec2 c, double r, const Colour& colour) const;
    /// The flash of a hit that comes at the age `at`.
    void core(Vec2 c, double r, const Colour& colour, double at) const;
    /// On the ground.
    void disc(Vec2 c, double r, const Colour& colour) const;
    void ring(Vec2 c, double r, const Colour& colour, double width) const;
    void area(Vec2 c, double r, const Colour& colour, double fill, double edge) const;
    void rune(Vec2 c, double r, const Colour& colour, double turned) const;

    void bolt(Vec2 from, Vec2 to, int seed, double size, double a) const;
    void arrow_up(Vec2 p, double size, const Colour& colour) const;
    void hexagon(Vec2 c, double r, const Colour& colour) const;
    void feather(Vec2 c, double angle, double size, const Colour& colour) const;
    void leaf(Vec2 c, double angle, double size, const Colour& colour) const;
    void flame(Vec2 p, double height, double a) const;
    void boulder(Vec2 p, double r, double turned) const;
    void eagle(Vec2 p, double size, double angle) const;
    void wolf(Vec2 p, double size, bool to_the_right, double a, double run) const;

    Item& item;
    const double age, sc;
};
