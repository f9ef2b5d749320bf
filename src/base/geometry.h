#pragma once

#include <cmath>
#include <optional>
#include <span>
#include <tuple>
#include <vector>

#include "base/math.h"

/// A point or a direction. On every map and screen x runs to the right and y downward, so that positive
/// angles turn clockwise as the player sees them.
struct Vec2 {
    double x = 0, y = 0;

    /// The direction of an angle in radians, from the x axis towards the y axis.
    static Vec2 at_angle(double angle) {
        const auto [sin, cos] = math::sin_cos(angle);
        return {cos, sin};
    }

    constexpr Vec2 operator+(Vec2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vec2 operator-(Vec2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vec2 operator*(double k) const { return {x * k, y * k}; }
    constexpr Vec2 operator/(double k) const { return {x / k, y / k}; }
    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    constexpr Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    constexpr Vec2& operator*=(double k) { return *this = *this * k; }
    constexpr bool operator==(const Vec2&) const = default;

    static constexpr auto row = std::tuple{&Vec2::x, &Vec2::y};

    constexpr double dot(Vec2 o) const { return x * o.x + y * o.y; }
    constexpr double cross(Vec2 o) const { return x * o.y - y * o.x; }
    constexpr double length_squared() const { return dot(*this); }
    double length() const { return std::sqrt(length_squared()); }
    double distance(Vec2 o) const { return (*this - o).length(); }
    double angle() const { return math::atan2(y, x); }

    /// Length 1, or (0, 0) where there is no direction.
    Vec2 normalised() const {
        double size = length();
        return size > 0 ? *this / size : Vec2{};
    }
    /// A quarter turn back: right becomes up.
    constexpr Vec2 normal() const { return {y, -x}; }
    Vec2 rotated(double angle) const {
        double c = math::cos(angle), s = math::sin(angle);
        return {x * c - y * s, x * s + y * c};
    }
    constexpr Vec2 lerp(Vec2 to, double t) const { return *this + (to - *this) * t; }
    constexpr Vec2 rounded() const { return {math::round(x), math::round(y)}; }
};

constexpr Vec2 operator*(double k, Vec2 v) { return v * k; }

struct Rect {
    double left = 0, top = 0, right = 0, bottom = 0;

    static constexpr Rect sized(double x, double y, double width, double height) {
        return {x, y, x + width, y + height};
    }
    /// The smallest one that holds both points.
    static constexpr Rect around(Vec2 a, Vec2 b) {
        return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.x < b.x ? b.x : a.x, a.y < b.y ? b.y : a.y};
    }
    static Rect around(std::span<const Vec2> points);

    constexpr double width() const { return right - left; }
    constexpr double height() const { return bottom - top; }
    constexpr Vec2 center() const { return {(left + right) / 2, (top + bottom) / 2}; }
    constexpr bool empty() const { return !(left < right && top < bottom); }
    constexpr bool operator==(const Rect&) const = default;

    static constexpr auto row = std::tuple{&Rect::left, &Rect::top, &Rect::right, &Rect::bottom};

    constexpr Rect moved(Vec2 by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
    /// Every side moved outward, or inward by a negative amount.
    constexpr Rect grown(double by) const { return {left - by, top - by, right + by, bottom + by}; }

    /// The left and top edges belong to it, the right and bottom edges to its neighbours.
    constexpr bool contains(Vec2 p) const { return p.x >= left && p.x < right && p.y >= top && p.y < bottom; }
    /// Sharing an edge is touching, not overlapping.
    constexpr bool overlaps(const Rect& o) const {
        return left < o.right && o.left < right && top < o.bottom && o.top < bottom;
    }
    constexpr bool touches(const Rect& o) const {
        return left <= o.right && o.left <= right && top <= o.bottom && o.top <= bottom;
    }
};

namespace geometry {

/// The point of the segment a-b that is nearest to p.
constexpr Vec2 nearest_on_segment(Vec2 p, Vec2 a, Vec2 b) {
    Vec2 way = b - a;
    double size = way.length_squared();
    return size > 0 ? a + way * math::clamp((p - a).dot(way) / size, 0, 1) : a;
}

inline double segment_distance(Vec2 p, Vec2 a, Vec2 b) { return p.distance(nearest_on_segment(p, a, b)); }

/// Where the segments a-b and c-d cross. Ends that touch count; parallel segments never cross.
constexpr std::optional<Vec2> crossing(Vec2 a, Vec2 b, Vec2 c, Vec2 d) {
    Vec2 first = b - a, second = d - c;
    double scale = first.cross(second);
    double on_first = (c - a).cross(second), on_second = (c - a).cross(first);
    if (scale < 0) scale = -scale, on_first = -on_first, on_second = -on_second;
    if (scale == 0 || on_first < 0 || on_first > scale || on_second < 0 || on_second > scale) return {};
    return a + first * (on_first / scale);
}

/// By how many degrees the way a-b-c turns at b: 0 is straight on, 180 is back. 0 where either part has no
/// length.
double turn_degrees(Vec2 a, Vec2 b, Vec2 c);

double length(std::span<const Vec2> line);
/// The point that lies `distance` along the line, which has at least one point; its ends beyond them.
Vec2 point_along(std::span<const Vec2> line, double distance);

// Polygons are closed: their last point joins the first, without being repeated.

/// Left and top edges belong to it, as in `Rect::contains`.
bool inside(std::span<const Vec2> polygon, Vec2 p);
/// Negative when the points run anticlockwise as the player sees them.
double signed_area(std::span<const Vec2> polygon);

// The two below serve drawing. Rules don't use them: they compute with a library that doesn't promise the
// same bits on every machine.

/// What is left of `polygon` without `cut`. The pieces run the same way round as `polygon`, holes in them the
/// other.
std::vector<std::vector<Vec2>> difference(std::span<const Vec2> polygon, std::span<const Vec2> cut);

}  // namespace geometry
