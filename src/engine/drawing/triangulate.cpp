#include "engine/drawing/triangulate.h"

#include <algorithm>
#include <numeric>

namespace {

float turn(Point a, Point b, Point c) { return (b - a).cross(c - b); }

bool inside(Point p, Point a, Point b, Point c) {
    return turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0;
}

}  // namespace

bool convex(std::span<const Point> polygon) {
    bool left = false, right = false;
    int turns_back = 0;  // A star that bends one way goes round more than once.
    const std::size_t count = polygon.size();
    for (std::size_t i = 0; i < count; ++i) {
        const Point a = polygon[i], b = polygon[(i + 1) % count], c = polygon[(i + 2) % count];
        const float t = turn(a, b, c);
        left |= t < 0;
        right |= t > 0;
        if ((b.x - a.x < 0) != (c.x - b.x < 0)) ++turns_back;
    }
    return !(left && right) && turns_back <= 2;
}

void triangulate(std::span<const Point> polygon, std::vector<std::uint32_t>& triangles) {
    triangles.clear();
    std::vector<std::uint32_t> rest(polygon.size());
    std::iota(rest.begin(), rest.end(), 0U);
    float area = 0;
    for (std::size_t i = 0; i < polygon.size(); ++i)
        area += polygon[i].cross(polygon[(i + 1) % polygon.size()]);
    if (area < 0) std::reverse(rest.begin(), rest.end());

    std::size_t at = 0, refused = 0;
    while (rest.size() >= 3) {
        const std::size_t count = rest.size();
        at %= count;
        const std::size_t next = (at + 1) % count, last = (at + count - 1) % count;
        const Point a = polygon[rest[last]], b = polygon[rest[at]], c = polygon[rest[next]];
        const float bend = turn(a, b, c);
        const bool ear = bend > 0 && std::none_of(rest.begin(), rest.end(), [&](std::uint32_t i) {
                             const Point p = polygon[i];
                             return p != a && p != b && p != c && inside(p, a, b, c);
                         });
        // Where every corner is refused the outline crosses itself, and any cut is as good.
        if (ear || bend == 0 || refused > count) {
            if (bend != 0) triangles.insert(triangles.end(), {rest[last], rest[at], rest[next]});
            rest.erase(rest.begin() + static_cast<std::ptrdiff_t>(at));
            refused = 0;
        } else {
            ++refused;
            ++at;
        }
    }
}
