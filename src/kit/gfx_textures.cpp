#include "kit/gfx_textures.h"

#include <algorithm>
#include <cmath>

#include "base/smoothstep.h"
#include "engine/pictures.h"

namespace {

using math::smoothstep;

/// One of the tongues of a flame: across, a frame runs from -1 to 1, and upwards from 0 to 1.
struct Tongue {
    double centre, half_width, height;
};
const std::vector<Tongue> FLAMES[] = {
    {{-0.42, 0.42, 0.62}, {0.0, 0.58, 1.0}, {0.4, 0.44, 0.78}},
    {{-0.22, 0.62, 1.0}, {0.45, 0.4, 0.55}},
};

/// A tongue at one height of a frame: they sway and grow from frame to frame.
struct Slice {
    double axis, half_width;
};

std::vector<Slice> slices(int kind, int frame, double v) {
    std::vector<Slice> found;
    for (int number = 0; const Tongue& tongue : FLAMES[kind]) {
        const double height = tongue.height * (0.8 + 0.2 * std::sin(1.7 * frame + 2.3 * number + kind));
        if (v < height) {
            const double up = v / height;
            const double sway = std::sin(3 * up + 1.6 * frame + number + 2 * kind) * up;
            const double belly = 0.7 + 0.3 * std::sin(std::min(1.0, 1.5 * up + 0.2) * math::PI);
            found.push_back({tongue.centre + (0.22 + 0.1 * kind) * sway,
                             tongue.half_width * std::pow(1 - up, 0.6) * belly});
        }
        ++number;
    }
    return found;
}

/// Dark red at the edge and on top, nearly white in the middle.
Colour flame_colour(double heat) {
    const auto reach = [heat](double from, double to) {
        return static_cast<float>(smoothstep(from, to, heat));
    };
    return Colour{0.86F, 0.2F, 0.04F}
        .lerp({1, 0.5F, 0.08F}, reach(0, 0.3))
        .lerp({1, 0.82F, 0.35F}, reach(0.3, 0.6))
        .lerp({1, 0.97F, 0.82F}, reach(0.6, 0.9));
}

void paint_flame(Picture& atlas, int kind, int frame) {
    constexpr Noise NOISE{.seed = 7, .frequency = 0.08};
    constexpr double MIDDLE = (Gfx::FLAME_W - 1) / 2.0;
    for (int y = 0; y < Gfx::FLAME_H; ++y) {
        const double v = 1 - y / (Gfx::FLAME_H - 1.0);
        const std::vector<Slice> row = slices(kind, frame, v);
        for (int x = 0; x < Gfx::FLAME_W; ++x) {
            const double noise = NOISE.at(1.2 * x + 71 * kind, 0.8 * y + 29 * frame);
            double depth = 0;  // 1 on the axis of a tongue, 0 at its edge
            for (const Slice& slice : row) {
                const double half_width = slice.half_width * (0.78 + 0.4 * noise);
                if (half_width > 0.01)
                    depth = std::max(depth, 1 - std::abs((x - MIDDLE) / MIDDLE - slice.axis) / half_width);
            }
            const double alpha = std::min(3.5 * depth, 1.0) * smoothstep(0, 0.14, v + 0.02 * noise);
            atlas.at(frame * Gfx::FLAME_W + x, kind * Gfx::FLAME_H + y) =
                flame_colour(depth * (1 - 0.45 * v)).with_alpha(static_cast<float>(alpha)).pixel();
        }
    }
}

Picture painted_flames() {
    constexpr int FRAMES = 4, KINDS = 2;
    Picture atlas(FRAMES * Gfx::FLAME_W, KINDS * Gfx::FLAME_H);
    for (int kind = 0; kind < KINDS; ++kind)
        for (int frame = 0; frame < FRAMES; ++frame) paint_flame(atlas, kind, frame);
    return atlas;
}

/// A ragged cloud, lit from the upper left.
Picture painted_puff() {
    constexpr int SIDE = 128;
    constexpr double MIDDLE = (SIDE - 1) / 2.0;
    constexpr Noise NOISE{.seed = 11, .frequency = 0.045, .octaves = 4};
    Picture puff(SIDE, SIDE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const Vec2 from_middle = Vec2{x - MIDDLE, y - MIDDLE} / MIDDLE;
            const double radius = from_middle.length() + 0.28 * NOISE.at(x, y);
            const double light = 1 - 0.14 * (from_middle.x + from_middle.y) + 0.1 * NOISE.at(2 * x, 2 * y);
            const auto grey = static_cast<float>(math::clamp(light, 0.6, 1));
            const auto alpha = static_cast<float>(1 - smoothstep(0.55, 0.95, radius));
            puff.at(x, y) = Colour{grey, grey, grey, alpha}.pixel();
        }
    return puff;
}

/// Never freed: at the end of the program the screen is gone before such a static would be.
const Texture& kept(const Picture& picture) { return *new Texture(picture); }

}  // namespace

Texture Gfx::white() {
    static const Texture& one = kept(Picture(1, 1, WHITE.pixel()));
    return one;
}

Texture Gfx::soft() {
    static const Texture& blob = kept(
        pictures::radial(128, 128, {{0, WHITE}, {0.45, WHITE.with_alpha(0.6F)}, {1, WHITE.with_alpha(0)}}));
    return blob;
}

Texture Gfx::vignette() {
    static const Texture& light = kept(pictures::radial(
        256, 256, {{0, {1, 0.92F, 0.7F, 0.07F}}, {0.55, CLEAR}, {1, {0.02F, 0.04F, 0.1F, 0.42F}}},
        {0.42, 0.38}, {1.15, 1.05}));
    return light;
}

Texture Gfx::flame_atlas() {
    static const Texture& atlas = kept(painted_flames());
    return atlas;
}

Texture Gfx::smoke_puff() {
    static const Texture& puff = kept(painted_puff());
    return puff;
}
