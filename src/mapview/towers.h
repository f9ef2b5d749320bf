#pragma once

#include <optional>
#include <vector>

#include "engine/item.h"

/// Towers and walls built of boxes, for gates without a picture. They stand upright on the map, and light
/// falls on them from the left. All is measured in map pixels.
class Masonry {
  public:
    explicit Masonry(double tile) : tile_(tile) {}

    struct Box {
        Vec2 at;     ///< the middle of its foot
        Vec2 along;  ///< the direction of its length, 1 long
        double half_length = 0, half_width = 0, height = 0;
        Colour colour;
    };
    /// With mortar between `courses` + 1 rows of stones, and an outline.
    void box(const Box& box, double outline = 0, int courses = 0);

    /// A square one. Its flag flies to the right, or with -1 to the left.
    void tower(Vec2 at, Vec2 along, double half_side, double height, const Colour& colour, const Colour& flag,
               int flies);
    struct Wall {
        Vec2 from, to;
        double half_width = 0, height = 0;
        Colour colour;
        bool has_door = false;
        std::optional<Colour> banners;
    };
    void wall(const Wall& wall);

    /// A dark spot that fades out, under all that follows.
    void shade(Vec2 middle, Vec2 radius);

    void draw(Item& item) const { item.draw_triangles(points_, colours_); }

  private:
    void triangle(Vec2 a, Vec2 b, Vec2 c, const Colour& ca, const Colour& cb, const Colour& cc);
    void quad(Vec2 a, Vec2 b, Vec2 c, Vec2 d, const Colour& ca, const Colour& cb, const Colour& cc,
              const Colour& cd);
    void quad(Vec2 a, Vec2 b, Vec2 c, Vec2 d, const Colour& colour) {
        quad(a, b, c, d, colour, colour, colour, colour);
    }

    const double tile_;
    std::vector<Vec2> points_;
    std::vector<Colour> colours_;
};
