/*
 * Cuts quads to a rectangle so that the result again consists of quads, four corners each. Those
 * wholly outside are dropped and those wholly inside are copied. Any other is split into two
 * triangles, which are cut by one edge of the area after the other and then put together as quads
 * again.
 */
#include "engine/drawing/clip.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

/// A triangle cut by four edges has at most seven corners.
struct Shape {
    std::array<Corner, 8> corners;
    std::size_t count = 0;

    void add(const Corner& corner) { corners[count++] = corner; }
};

Corner between(const Corner& from, const Corner& to, float share) {
    // Mixes in `float`, so that a falling value can't wrap in an unsigned type: from 200 to 100
    // with a share of 0.25 gives 175.
    const auto mix = [share]<class T>(T a, T b) {
        const float value = static_cast<float>(a) + (static_cast<float>(b) - static_cast<float>(a)) * share;
        return static_cast<T>(std::lround(value));
    };
    Corner result = from;
    result.place = from.place + (to.place - from.place) * share;
    result.uv = from.uv + (to.uv - from.uv) * share;
    result.r = mix(from.r, to.r);
    result.g = mix(from.g, to.g);
    result.b = mix(from.b, to.b);
    result.a = mix(from.a, to.a);
    result.gain = mix(from.gain, to.gain);
    result.across = mix(from.across, to.across);
    result.down = mix(from.down, to.down);
    return result;
}

/// Keeps the part where `depth` is not negative.
template <class Depth>
void cut(Shape& shape, Depth depth) {
    Shape kept;
    for (std::size_t i = 0; i < shape.count; ++i) {
        const Corner &from = shape.corners[i], &to = shape.corners[(i + 1) % shape.count];
        const float start = depth(from.place), end = depth(to.place);
        if (start >= 0) kept.add(from);
        // The edge crosses the border where `depth` is 0. From 3 to -1 that is at a share of 3 /
        // 4. The signs differ here, so the divisor is never 0.
        if ((start < 0) != (end < 0)) kept.add(between(from, to, start / (start - end)));
    }
    shape = kept;
}

void clip_triangle(const Corner& a, const Corner& b, const Corner& c, const Area& area,
                   std::vector<Corner>& result) {
    Shape shape{{a, b, c}, 3};
    cut(shape, [&](Point p) { return p.x - area.left; });
    cut(shape, [&](Point p) { return area.right - p.x; });
    cut(shape, [&](Point p) { return p.y - area.top; });
    cut(shape, [&](Point p) { return area.bottom - p.y; });
    // A fan around corner 0, two triangles to a quad. Five corners give 0, 1, 2, 3 and then 0, 3,
    // 4, 4, where the repeated corner makes a quad of a single triangle. Fewer than three corners
    // give nothing.
    for (std::size_t i = 1; i + 1 < shape.count; i += 2)
        for (const std::size_t corner : {std::size_t{0}, i, i + 1, std::min(i + 2, shape.count - 1)})
            result.push_back(shape.corners[corner]);
}

}  // namespace

// The number of corners has to be a multiple of four, with each quad's corners in order around it,
// because it is split along the diagonal from 0 to 2.
void clip_quads(std::span<const Corner> quads, const Area& area, std::vector<Corner>& result) {
    for (std::size_t i = 0; i < quads.size(); i += 4) {
        const auto quad = quads.subspan(i, 4);
        const auto all = [quad](auto test) {
            return std::all_of(quad.begin(), quad.end(), [&](const Corner& c) { return test(c.place); });
        };
        // A quad that only touches the border counts as outside. One that lies diagonally off a
        // corner of the area may pass this test, and the cutting then leaves nothing of it.
        const bool outside = all([&](Point p) { return p.x <= area.left; }) ||
                             all([&](Point p) { return p.x >= area.right; }) ||
                             all([&](Point p) { return p.y <= area.top; }) ||
                             all([&](Point p) { return p.y >= area.bottom; });
        if (outside) continue;
        if (all([&](Point p) {
                return p.x >= area.left && p.x <= area.right && p.y >= area.top && p.y <= area.bottom;
            })) {
            result.insert(result.end(), quad.begin(), quad.end());
            continue;
        }
        clip_triangle(quad[0], quad[1], quad[2], area, result);
        clip_triangle(quad[0], quad[2], quad[3], area, result);
    }
}
