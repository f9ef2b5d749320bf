#include "kit/gfx_shapes.h"

#include <algorithm>
#include <array>
#include <cassert>

#include "base/random.h"
#include "kit/gfx_materials.h"
#include "kit/gfx_textures.h"

Item Gfx::cast_shadow(const Sprite& s, Item& parent, double length, double slant, const StandingLine& line) {
    const auto [sin, cos] = math::sin_cos(slant);
    const Vec2 lean = Vec2{sin, -cos} * length;
    const double top = -s.frame.top * s.scale.y;
    const auto on_ground = [&](double x, double height) {
        const double from = line.height(x);
        return Vec2{x, -from} + lean * (height - from);
    };
    const auto on_picture = [&](double x, double height) {
        return Vec2{(x / s.scale.x - s.frame.left) / s.frame.width(),
                    (-height / s.scale.y - s.frame.top) / s.frame.height()};
    };

    Item shadow(&parent);
    const auto [left, right] = std::minmax({s.frame.left * s.scale.x, s.frame.right * s.scale.x});
    const auto lay = [&](double from, double to) {
        const Vec2 corners[] = {{from, top}, {to, top}, {to, line.height(to)}, {from, line.height(from)}};
        std::array<Vec2, 4> points, uvs;
        for (std::size_t i = 0; i < points.size(); ++i) {
            points[i] = on_ground(corners[i].x, corners[i].y);
            uvs[i] = on_picture(corners[i].x, corners[i].y);
        }
        shadow.draw_textured_polygon(points, uvs, s.texture);
    };
    if (line.straight()) {
        lay(left, right);
    } else {
        lay(left, 0);
        lay(0, right);
    }
    shadow.set_position(s.position);
    shadow.set_material(mat("shadow"));
    return shadow;
}

Item Gfx::flag(const Colour& color, double w, double h, bool swallow) {
    constexpr int COLUMNS = 16, ROWS = 2;
    constexpr double NOTCH = 0.78;
    // The texture coordinates tell how far a point is from the pole and from the upper edge.
    const auto place = [&](Vec2 uv) {
        const double end = swallow && uv.y == 0.5 ? NOTCH : 1;
        return Vec2{std::min(uv.x, end) * w, uv.y * h};
    };
    Item cloth;
    for (int row = 0; row < ROWS; ++row)
        for (int column = 0; column < COLUMNS; ++column) {
            const Rect part{static_cast<double>(column) / COLUMNS, static_cast<double>(row) / ROWS,
                            (column + 1.0) / COLUMNS, (row + 1.0) / ROWS};
            const Vec2 uvs[] = {{part.left, part.top},
                                {part.right, part.top},
                                {part.right, part.bottom},
                                {part.left, part.bottom}};
            const Vec2 corners[] = {place(uvs[0]), place(uvs[1]), place(uvs[2]), place(uvs[3])};
            cloth.draw_textured_polygon(corners, uvs, white(), color);
        }

    static Random phases(0);
    Material waving = mat("flag").copy();
    waving.set("len", w);
    waving.set("amp", 0.16 * h);
    waving.set("phase", phases.real(0, math::TAU));
    cloth.set_material(waving);
    return cloth;
}

namespace {

/// From the middle of the strip to its left edge at a point. `before` and `after` are the points beside it,
/// absent at open ends.
Vec2 to_the_left(const Vec2* before, Vec2 point, const Vec2* after, double width) {
    const Vec2 way = ((after ? *after : point) - (before ? *before : point)).normalised();
    const Vec2 left = way.normal() * (width / 2);
    if (!before || !after) return left;
    constexpr double SHARPEST = 0.5;
    return left / std::max(SHARPEST, std::abs(way.dot((point - *before).normalised())));
}

}  // namespace

Item Gfx::water_strip(std::span<const Vec2> pts, double width, bool closed, double along0, double along_k) {
    assert(pts.size() >= 2);
    const std::size_t last = pts.size() - 1;
    /// The two banks at a point, and how far along the strip it lies.
    struct Section {
        Vec2 left, right;
        double along;
    };
    const auto section = [&](std::size_t i, double along) {
        const Vec2* const before = i > 0 ? &pts[i - 1] : closed ? &pts[last - 1] : nullptr;
        const Vec2* const after = i < last ? &pts[i + 1] : closed ? &pts[1] : nullptr;
        const Vec2 left = to_the_left(before, pts[i], after, width);
        return Section{pts[i] + left, pts[i] - left, along};
    };

    Item water;
    Section from = section(0, along0);
    for (std::size_t i = 1; i <= last; ++i) {
        const Section to = section(i, from.along + along_k * pts[i].distance(pts[i - 1]));
        const Vec2 corners[] = {from.left, to.left, to.right, from.right};
        const Vec2 uvs[] = {{from.along, 0}, {to.along, 0}, {to.along, 1}, {from.along, 1}};
        water.draw_textured_polygon(corners, uvs, white());
        from = to;
    }
    water.set_material(mat("water"));
    return water;
}
