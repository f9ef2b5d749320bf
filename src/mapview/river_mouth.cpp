#include "mapview/river_mouth.h"

#include <algorithm>

#include "base/smoothstep.h"
#include "kit/gfx_textures.h"

namespace {

using math::smoothstep;

/// In cells, as all lengths here. Inside the land it is below 0.
double outside(const Rect& land, Vec2 p) {
    const Vec2 past{std::max(land.left - p.x, p.x - land.right), std::max(land.top - p.y, p.y - land.bottom)};
    return std::max(past.x, past.y);
}

}  // namespace

std::vector<RiverMouth> river_mouths(const WaterLine& river, const Rect& land) {
    constexpr double STEP = 0.1, BEYOND = 12;
    std::vector<RiverMouth> mouths;
    if (river.closed || river.points.size() < 2) return mouths;
    std::vector<Vec2> course = river.points;
    for (int end = 0; end < 2; ++end, std::ranges::reverse(course)) {
        if (land.contains(course.back())) continue;
        RiverMouth& mouth = mouths.emplace_back(RiverMouth{course, geometry::length(course)});
        while (mouth.border > 0 && !land.contains(geometry::point_along(course, mouth.border)))
            mouth.border -= STEP;
        const Vec2 last = course.back(), before = course.end()[-2];
        mouth.course.push_back(last + (last - before).normalised() * BEYOND);
    }
    return mouths;
}

void RiverMouth::draw(Item& item, const Rect& land, double tile) const {
    constexpr double FROM = -6, TO = 9, STEP = 0.5, WIDTH = 2.5, WIDENS = 0.55;
    constexpr int ACROSS = 6;
    struct Corner {
        Vec2 at, uv;
        Colour colour;
    };
    const auto corner = [&](double down, int n) {
        const double along = border + down, share = 1.0 * n / ACROSS;
        const Vec2 middle = geometry::point_along(course, along);
        const Vec2 way = geometry::point_along(course, along + 1) - geometry::point_along(course, along - 1);
        const double width = WIDTH + WIDENS * std::max(0.0, outside(land, middle));
        const Vec2 at = middle + way.normalised().normal() * ((0.5 - share) * width);
        const double out = outside(land, at);
        // It comes out from under the beach, which also lies over painted rivers. Banks end with the sand.
        const double in_sea = smoothstep(1, 2.2, out), edge = std::abs(2 * share - 1);
        const double alpha = smoothstep(-2.2, -1.3, out) * smoothstep(4.8, 2.4, out) *
                             math::lerp(1, smoothstep(1, 0.3, edge), in_sea);
        return Corner{at * tile,
                      {along * tile, 0.5 + (share - 0.5) * (1 - 0.5 * in_sea)},
                      WHITE.with_alpha(static_cast<float>(alpha))};
    };
    std::vector<Vec2> points, uvs;
    std::vector<Colour> colours;
    for (double down = FROM; down < TO; down += STEP)
        for (int n = 0; n < ACROSS; ++n) {
            const Corner a = corner(down, n), b = corner(down + STEP, n), c = corner(down + STEP, n + 1),
                         d = corner(down, n + 1);
            for (const Corner* const one : {&a, &b, &c, &a, &c, &d}) {
                points.push_back(one->at);
                uvs.push_back(one->uv);
                colours.push_back(one->colour);
            }
        }
    item.draw_triangles(points, colours, uvs, Gfx::white());
}
