#pragma once

#include <algorithm>

#include "base/geometry.h"
#include "engine/colour.h"

/// Four widths, one for each side of a rectangle.
struct Sides {
    double left = 0, top = 0, right = 0, bottom = 0;

    constexpr Sides() = default;
    constexpr explicit Sides(double all) : Sides(all, all) {}
    constexpr Sides(double across, double down) : Sides(across, down, across, down) {}
    constexpr Sides(double l, double t, double r, double b) : left(l), top(t), right(r), bottom(b) {}
    constexpr bool operator==(const Sides&) const = default;
};

/// The look of a flat box: filled, bordered inside its edge, with round corners and a shadow around it. Its
/// edges are smooth.
struct Box {
    struct Corners {
        double top_left = 0, top_right = 0, bottom_right = 0, bottom_left = 0;

        constexpr Corners() = default;
        constexpr explicit Corners(double all) : Corners(all, all, all, all) {}
        constexpr Corners(double tl, double tr, double br, double bl)
            : top_left(tl), top_right(tr), bottom_right(br), bottom_left(bl) {}
        constexpr bool operator==(const Corners&) const = default;
        constexpr double widest() const { return std::max({top_left, top_right, bottom_right, bottom_left}); }
    };

    Colour fill = CLEAR;
    Colour border = CLEAR;
    Corners radius;
    Sides border_width;
    Colour shadow = CLEAR;
    double shadow_size = 0;  ///< how far the shadow reaches beyond the box while it fades
    Vec2 shadow_offset;

    constexpr bool operator==(const Box&) const = default;
};
