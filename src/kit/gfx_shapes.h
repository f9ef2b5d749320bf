#pragma once

#include <span>

#include "engine/item.h"

/// Shapes that are recorded once and move by their materials alone.
namespace Gfx {

/// A picture that stands on the ground.
struct Sprite {
    Texture texture;
    Rect frame;  ///< what the picture covers around its foot; mirrored when its right lies left of its left
    Vec2 position;  ///< of the foot
    Vec2 scale{1, 1};
};

/// Where a thing touches the ground: on a line through its foot, which rises by these shares of the way to
/// its left and right. What stands on one spot has a level one.
struct StandingLine {
    double left = 0, right = 0;

    double height(double x) const { return x < 0 ? -x * left : x * right; }
    bool straight() const { return left == -right; }
};

/// The shadow that it throws to the upper right from the line on which it stands, `length` times as long as
/// it is high and leaning over by the angle `slant`. `parent` lies under all that stands.
Item cast_shadow(const Sprite& s, Item& parent, double length = 0.55, double slant = 0.95,
                 const StandingLine& line = {});

/// It waves to the right of its pole, whose top is the item's origin. Its free end is notched with `swallow`.
Item flag(const Colour& color, double w = 40, double h = 26, bool swallow = true);

/// Water along a line. The last point of a closed one repeats the first. `along0` is how far from the source
/// it begins, and every unit of the line counts `along_k` times.
Item water_strip(std::span<const Vec2> pts, double width, bool closed = false, double along0 = 0,
                 double along_k = 1);

}  // namespace Gfx
