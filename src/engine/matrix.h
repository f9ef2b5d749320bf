#pragma once

#include <cmath>

#include "base/geometry.h"

/// Where things of one system of coordinates lie in another: moved, turned, scaled, sheared. `x` and `y` are
/// what its unit steps become.
struct Matrix {
    Vec2 x{1, 0}, y{0, 1}, origin;

    /// A point is scaled, then turned, then moved.
    static Matrix placed(Vec2 position, double rotation = 0, Vec2 scale = {1, 1}) {
        if (rotation == 0) return {{scale.x, 0}, {0, scale.y}, position};
        const Vec2 across = Vec2::at_angle(rotation);
        return {across * scale.x, Vec2{-across.y, across.x} * scale.y, position};
    }

    constexpr bool operator==(const Matrix&) const = default;

    constexpr Vec2 operator*(Vec2 p) const { return turned(p) + origin; }
    /// What the inner one places, placed by this one.
    constexpr Matrix operator*(const Matrix& inner) const {
        return {turned(inner.x), turned(inner.y), *this * inner.origin};
    }
    /// A direction, which has no place.
    constexpr Vec2 turned(Vec2 way) const { return x * way.x + y * way.y; }

    constexpr double area() const { return x.cross(y); }
    /// Back again; nothing leads back from a matrix without area.
    constexpr Matrix inverse() const {
        const double k = area() == 0 ? 0 : 1 / area();
        const Matrix back{Vec2{y.y, -x.y} * k, Vec2{-y.x, x.x} * k, {}};
        return {back.x, back.y, -back.turned(origin)};
    }

    /// By how much it enlarges, on the whole.
    double scale() const { return std::sqrt(std::abs(area())); }
    /// Whether rectangles stay upright rectangles.
    constexpr bool upright() const { return x.y == 0 && y.x == 0; }

    /// The smallest rectangle around a placed one.
    Rect around(const Rect& r) const {
        const Vec2 corners[] = {*this * Vec2{r.left, r.top}, *this * Vec2{r.right, r.top},
                                *this * Vec2{r.right, r.bottom}, *this * Vec2{r.left, r.bottom}};
        return Rect::around(corners);
    }
};
