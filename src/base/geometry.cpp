/*
 * Measures lines and polygons, and cuts one polygon out of another with Clipper. For the cut,
 * `to_path` puts the points on the library's whole-number grid, `to_polygons` brings the result
 * back, and the sign of `signed_area` decides which way round the pieces run.
 */
#include "base/geometry.h"

#include <algorithm>
#include <polyclipping/clipper.hpp>

namespace {

/// Clipper computes in whole numbers.
constexpr double UNITS = 4096;

ClipperLib::Path to_path(std::span<const Vec2> polygon) {
    ClipperLib::Path path;
    path.reserve(polygon.size());
    for (Vec2 p : polygon) {
        // Points land on a grid of 1/4096: 1.5 becomes 6144.
        path.emplace_back(math::to_int<ClipperLib::cInt>(math::round(p.x * UNITS)),
                          math::to_int<ClipperLib::cInt>(math::round(p.y * UNITS)));
    }
    return path;
}

/// Clipper lets outlines run clockwise as the player sees them, and holes the other way; `reverse` swaps
/// that.
std::vector<std::vector<Vec2>> to_polygons(ClipperLib::Paths& paths, bool reverse) {
    std::vector<std::vector<Vec2>> polygons;
    for (ClipperLib::Path& path : paths) {
        if (reverse) std::reverse(path.begin(), path.end());
        std::vector<Vec2>& polygon = polygons.emplace_back();
        for (const ClipperLib::IntPoint& p : path) {
            polygon.push_back({static_cast<double>(p.X) / UNITS, static_cast<double>(p.Y) / UNITS});
        }
    }
    return polygons;
}

}  // namespace

Rect Rect::around(std::span<const Vec2> points) {
    if (points.empty()) return {};
    // Starts from the first point, since a default `Rect` would always take in (0, 0).
    Rect all = around(points[0], points[0]);
    for (Vec2 p : points) {
        all = {std::min(all.left, p.x), std::min(all.top, p.y), std::max(all.right, p.x),
               std::max(all.bottom, p.y)};
    }
    return all;
}

namespace geometry {

double turn_degrees(Vec2 a, Vec2 b, Vec2 c) {
    Vec2 before = b - a, after = c - b;
    // The absolute value makes left and right turns alike: (0, 0), (1, 0), (1, 1) gives atan2(1,
    // 0), which is 90 degrees.
    return math::to_degrees(math::atan2(std::abs(before.cross(after)), before.dot(after)));
}

double length(std::span<const Vec2> line) {
    double sum = 0;
    for (std::size_t i = 1; i < line.size(); ++i) sum += line[i - 1].distance(line[i]);
    return sum;
}

Vec2 point_along(std::span<const Vec2> line, double distance) {
    if (distance <= 0) return line.front();
    for (std::size_t i = 1; i < line.size(); ++i) {
        double step = line[i - 1].distance(line[i]);
        // The strict comparison passes over steps of no length, so `step` is above 0 here. For 5
        // along (0, 0), (3, 0), (3, 4) the first step leaves 2, and 2 / 4 gives (3, 2).
        if (distance < step) return line[i - 1].lerp(line[i], distance / step);
        distance -= step;
    }
    return line.back();
}

// Counts the edges that a ray from p to the right crosses; an odd number means inside.
bool inside(std::span<const Vec2> polygon, Vec2 p) {
    bool odd = false;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        Vec2 a = polygon[i == 0 ? polygon.size() - 1 : i - 1], b = polygon[i];
        // An end level with p counts as above it, so that a corner where the outline passes
        // through the ray counts once and level edges drop out.
        if ((a.y > p.y) == (b.y > p.y)) continue;
        double side = (b - a).cross(p - a);
        // On the edge itself `side` is 0 and the edge doesn't count, which leaves points of a left
        // edge inside and those of a right edge outside.
        if (a.y < b.y ? side > 0 : side < 0) odd = !odd;
    }
    return odd;
}

double signed_area(std::span<const Vec2> polygon) {
    double sum = 0;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        // The square (0, 0), (1, 0), (1, 1), (0, 1) sums to 2, so its area is 1: positive, as it
        // runs clockwise.
        sum += polygon[i == 0 ? polygon.size() - 1 : i - 1].cross(polygon[i]);
    }
    return sum / 2;
}

std::vector<std::vector<Vec2>> difference(std::span<const Vec2> polygon, std::span<const Vec2> cut) {
    ClipperLib::Clipper clipper;
    clipper.AddPath(to_path(polygon), ClipperLib::ptSubject, true);
    clipper.AddPath(to_path(cut), ClipperLib::ptClip, true);
    ClipperLib::Paths left;
    // With non-zero filling, either outline may run in either direction.
    clipper.Execute(ClipperLib::ctDifference, left, ClipperLib::pftNonZero, ClipperLib::pftNonZero);
    return to_polygons(left, signed_area(polygon) < 0);
}

}  // namespace geometry
