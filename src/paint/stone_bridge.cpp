#include "paint/stone_bridge.h"

#include <array>

namespace paint {

namespace {

constexpr int FINER = 4, PIECES = 30;  // it is put together from flat pieces, so much larger than it is seen
constexpr float REACH = 3.5f, LENGTH = 2.35f, HALF = 0.62f, RAIL = 0.13f;  // cells
constexpr Tone PALE{0.93f, 0.85f, 0.69f}, DARK{0.47f, 0.43f, 0.46f}, SHADE{0.05f, 0.10f, 0.16f};

struct Point {
    float x, y;
};

void quad(Canvas& to, const std::array<Point, 4>& p, Tone c, float alpha = 1) {
    float area = 0, low = 1e9f, high = -1e9f, left = 1e9f, right = -1e9f;
    for (std::size_t i = 0; i < 4; ++i) {
        const Point &a = p[i], &b = p[(i + 1) % 4];
        area += a.x * b.y - b.x * a.y;
        low = std::min(low, a.y), high = std::max(high, a.y);
        left = std::min(left, a.x), right = std::max(right, a.x);
    }
    for (int y = std::max(0, static_cast<int>(low)); static_cast<float>(y) <= high && y < to.height; ++y)
        for (int x = std::max(0, static_cast<int>(left)); static_cast<float>(x) <= right && x < to.width;
             ++x) {
            bool is_in = true;
            for (std::size_t i = 0; i < 4 && is_in; ++i) {
                const Point &a = p[i], &b = p[(i + 1) % 4];
                const float turn = (b.x - a.x) * (static_cast<float>(y) + 0.5f - a.y) -
                                   (b.y - a.y) * (static_cast<float>(x) + 0.5f - a.x);
                is_in = area > 0 ? turn >= -0.5f : turn <= 0.5f;
            }
            if (is_in) to.at(x, y).lay(c, alpha);
        }
}

/// How high the way lies above the banks.
float arch(float along) { return 0.05f + 0.46f * (1 - along * along / (LENGTH * LENGTH)); }
/// And how high the opening below it reaches.
float hole(float along) { return 0.40f * std::sqrt(std::max(0.f, 1 - along * along / 1.3f)); }

}  // namespace

void build_bridge(Tile& tile, const Bridge& bridge) {
    const int s = tile.px * FINER, side = static_cast<int>(2 * REACH * static_cast<float>(tile.px)) * FINER;
    const float scale = static_cast<float>(s);
    const Vec2 way = (bridge.b - bridge.a).normalised();
    const float wx = static_cast<float>(way.x), wy = static_cast<float>(way.y);
    const int x0 = math::to_int(std::floor((bridge.p.x - tile.left - REACH) * tile.px)),
              y0 = math::to_int(std::floor((bridge.p.y - tile.top - REACH) * tile.px));
    const float cx = static_cast<float>((bridge.p.x - tile.left) * s - x0 * FINER),
                cy = static_cast<float>((bridge.p.y - tile.top) * s - y0 * FINER);
    Canvas stone(side, side), shade(side, side);

    const auto at = [&](float along, float side, float z) {
        return Point{cx + scale * (wx * along - wy * side), cy + scale * (wy * along + wx * side - z)};
    };
    const auto fallen = [&](float along, float side, float z) {
        return Point{cx + scale * (wx * along - wy * side + SHADOW_RIGHT * z),
                     cy + scale * (wy * along + wx * side + SHADOW_DOWN * z)};
    };
    /// Calls `draw(i, a, b, height at a, height at b)` for each piece.
    const auto each = [](auto draw) {
        for (int i = 0; i < PIECES; ++i) {
            const float a = LENGTH * (2 * static_cast<float>(i) / PIECES - 1), b = a + 2 * LENGTH / PIECES;
            draw(i, a, b, arch(a), arch(b));
        }
    };
    const float near = wx > 0 ? 1.f : -1.f;  // the side that the screen shows
    // How much light falls on the walls: it comes from the upper left.
    const float facing = std::clamp(0.55f + 0.5f * (wy * near) - 0.1f * std::abs(wx), 0.f, 1.f);
    const Tone wall = mix(DARK, PALE * 0.9f, facing);

    each([&](int, float a, float b, float ha, float hb) {
        quad(shade,
             {fallen(a, -HALF, ha + 0.2f), fallen(b, -HALF, hb + 0.2f), fallen(b, HALF, hb + 0.2f),
              fallen(a, HALF, ha + 0.2f)},
             SHADE);
    });
    each([&](int i, float a, float b, float ha, float hb) {  // the wall below the near rail, with its arch
        const float z = near * HALF;
        quad(stone, {at(a, z, -0.1f), at(b, z, -0.1f), at(b, z, hole(b)), at(a, z, hole(a))},
             {0.07f, 0.14f, 0.19f}, 0.9f);
        quad(stone, {at(a, z, hole(a) - 0.03f), at(b, z, hole(b) - 0.03f), at(b, z, hb), at(a, z, ha)},
             wall * mix(0.86f, 1.02f, chance(i, 0, 130)));
        quad(stone,
             {at(a, z, hole(a) - 0.03f), at(b, z, hole(b) - 0.03f), at(b, z, hole(b) + 0.05f),
              at(a, z, hole(a) + 0.05f)},
             wall * 1.14f);
    });
    each([&](int i, float a, float b, float ha, float hb) {
        const Tone c = Tone{0.74f, 0.63f, 0.46f} * mix(0.92f, 1.05f, chance(i, 1, 130));
        quad(stone, {at(a, -HALF, ha), at(b, -HALF, hb), at(b, HALF, hb), at(a, HALF, ha)}, c);
        quad(stone, {at(a, -HALF, ha), at(a + 0.025f, -HALF, ha), at(a + 0.025f, HALF, ha), at(a, HALF, ha)},
             c * 0.80f);
    });
    // The rail on the side of the sun shades the way.
    const float sunny = wy > 0 ? 1.f : -1.f;
    each([&](int, float a, float b, float ha, float hb) {
        quad(stone,
             {at(a, sunny * HALF, ha), at(b, sunny * HALF, hb), at(b, sunny * (HALF - RAIL - 0.13f), hb),
              at(a, sunny * (HALF - RAIL - 0.13f), ha)},
             {0.30f, 0.27f, 0.30f}, 0.45f);
    });
    const auto rail = [&](float outside, float inside, bool is_far) {
        each([&](int i, float a, float b, float ha, float hb) {
            const bool is_post = i < 2 || i >= PIECES - 2 || i == PIECES / 2 - 1 || i == PIECES / 2;
            const float up = is_post ? 0.27f : 0.17f, face = is_far ? inside : outside;
            quad(stone, {at(a, face, ha), at(b, face, hb), at(b, face, hb + up), at(a, face, ha + up)},
                 is_far ? mix(DARK, PALE * 0.9f, 1 - facing) : wall);
            quad(stone,
                 {at(a, outside, ha + up), at(b, outside, hb + up), at(b, inside, hb + up),
                  at(a, inside, ha + up)},
                 PALE * mix(0.97f, 1.05f, chance(i, 2, 130)));
        });
    };
    rail(-near * HALF, -near * (HALF - RAIL), true);
    rail(near * HALF, near * (HALF - RAIL), false);

    const Canvas body = shrink(stone, FINER), below = shrink(shade, FINER);
    for (int y = std::max(0, -y0); y < body.height && y0 + y < tile.canvas.height; ++y)
        for (int x = std::max(0, -x0); x < body.width && x0 + x < tile.canvas.width; ++x) {
            tile.canvas.at(x0 + x, y0 + y).lay(SHADE, 0.45f * below.at(x, y).a);
            tile.canvas.at(x0 + x, y0 + y).lay(body.at(x, y));
        }
}

}  // namespace paint
