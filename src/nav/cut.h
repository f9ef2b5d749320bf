#pragma once

#include <span>

#include "base/geometry.h"

/// The direction from one place to another. Where there is none, it is that to the left, from where newcomers
/// read a map.
inline Vec2 direction(Vec2 from, Vec2 to) {
    const Vec2 d = (to - from).normalised();
    return d == Vec2{} ? Vec2{-1, 0} : d;
}

/// Where a way enters an area for the last time.
struct Cut {
    std::size_t outside = 0;  ///< points before that
    Vec2 entry;               ///< the way's first point when it begins inside
};

/// The way ends in the area. `is_outside(point)` tells what is not part of it.
template <class IsOutside>
Cut cut(std::span<const Vec2> way, IsOutside is_outside) {
    std::size_t outside = way.size() - 1;
    while (outside > 0 && !is_outside(way[outside - 1])) --outside;
    if (outside == 0) return {0, way.front()};
    Vec2 out = way[outside - 1], in = way[outside];
    for (int i = 0; i < 30; ++i) {
        const Vec2 middle = out.lerp(in, 0.5);
        (is_outside(middle) ? out : in) = middle;
    }
    return {outside, out};
}
