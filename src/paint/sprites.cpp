#include "paint/sprites.h"

namespace paint {

namespace {

constexpr int TIMES = 4;                               // painted so much larger, then shrunk
constexpr float LX = -0.62f, LY = -0.40f, LZ = 0.67f;  // towards the light, as the screen sees it: y down

/// What stands upright, laid down away from the light.
Grid<float> shadow_of(const Canvas& paint, float foot_y) {
    constexpr int FINE = 3;
    Grid<float> shadow(paint.width + whole(SHADOW_RIGHT * foot_y) + 1, whole(SHADOW_DOWN * foot_y) + 1);
    for (int y = 0; y < shadow.height; ++y)
        for (int x = 0; x < shadow.width; ++x)
            for (int n = 0; n < FINE * FINE; ++n) {
                const float right = static_cast<float>(x) + (static_cast<float>(n % FINE) + 0.5f) / FINE,
                            up = (static_cast<float>(y) + (static_cast<float>(n / FINE) + 0.5f) / FINE) /
                                 SHADOW_DOWN;
                const int u = whole(right - SHADOW_RIGHT * up), v = whole(foot_y - up);
                if (u >= 0 && u < paint.width && v >= 0) shadow.at(x, y) += paint.at(u, v).a / (FINE * FINE);
            }
    return shadow;
}

/// Screens enlarge what is painted here, so edges are made steep, and forms stand out from what is next to
/// them.
Sprite finish(const Canvas& big, float foot_x, float foot_y) {
    const Canvas soft = shrink(big, TIMES);
    Canvas crisp = soft;
    for (int y = 0; y < soft.height; ++y)
        for (int x = 0; x < soft.width; ++x) {
            const Paint& p = soft.at(x, y);
            if (p.a <= 0) continue;
            Paint around;
            for (int n = 0; n < 9; ++n) {
                const Paint& q = soft.near(x + n % 3 - 1, y + n / 3 - 1);
                around.c = around.c + q.c, around.a += q.a;
            }
            const Tone own = p.c * (1 / p.a), other = around.c * (1 / around.a);
            const auto more = [](float v, float mean) { return std::clamp(v + 0.9f * (v - mean), 0.f, 1.f); };
            const float a = std::clamp(1.7f * (p.a - 0.5f) + 0.5f, 0.f, 1.f);
            crisp.at(x, y) = {Tone{more(own.r, other.r), more(own.g, other.g), more(own.b, other.b)} * a, a};
        }
    return {crisp, foot_x / TIMES, foot_y / TIMES, shadow_of(crisp, foot_y / TIMES)};
}

/// A crown of many round boughs over a short trunk. All in cells.
Sprite leafy(int seed, const Ramp& ramp, float wide, float tall, int px, bool has_trunk = true) {
    const float s = px * TIMES, w = wide * s, h = tall * s;
    const int cols = static_cast<int>(w * 1.3f / TIMES + 2) * TIMES,
              rows = static_cast<int>(h * 1.22f / TIMES + 2) * TIMES;
    Canvas big(cols, rows);
    const float cx = cols / 2.f, foot = rows - 0.06f * h, cy = foot - (has_trunk ? 0.53f : 0.40f) * h,
                rx = w / 2, ry = h * 0.47f;
    struct Bough {
        float x, y, z, r;
    };
    std::vector<Bough> boughs{{0, 0, 0.2f, 0.62f}};
    const int count = 12;
    for (int i = 0; i < count; ++i) {
        const float a = 6.283f * (i + 0.7f * chance(i, 0, seed)) / count,
                    r = 0.46f + 0.2f * chance(i, 1, seed);
        boughs.push_back({r * quick::cos(a), r * quick::sin(a), 0.25f * chance(i, 2, seed),
                          0.30f + 0.13f * chance(i, 3, seed)});
    }
    for (int i = 0; i < 5; ++i)
        boughs.push_back({0.7f * (chance(i, 4, seed) - 0.5f), 0.7f * (chance(i, 5, seed) - 0.6f), 0.62f,
                          0.27f + 0.1f * chance(i, 6, seed)});
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < cols; ++x) {
            Paint& p = big.at(x, y);
            if (has_trunk && std::abs(x - cx) < 0.045f * w && y > cy && y < foot)
                p.lay(mix(rgb(74, 54, 38), rgb(44, 34, 30), smooth(-0.04f * w, 0.04f * w, x - cx)), 1);
            const float wob = 0.05f * noise(x / (0.05f * s), y / (0.05f * s), seed + 1);
            const float u = (x - cx) / rx, v = (y - cy) / ry;
            float top = -9, nx = 0, ny = 0, nz = 0;
            for (const Bough& b : boughs) {
                const float dx = u - b.x, dy = v - b.y, d = dx * dx + dy * dy, r = b.r + wob;
                if (d >= r * r) continue;
                const float z = std::sqrt(r * r - d);
                if (b.z + z <= top) continue;
                top = b.z + z, nx = dx / r, ny = dy / r, nz = z / r;
            }
            if (top < -8) continue;
            // Each bough is round, and so is the whole crown; leaves ruffle both.
            const float leaf = noise(x / (0.035f * s), y / (0.035f * s), seed + 2);
            float value =
                0.34f + 0.30f * (nx * LX + ny * LY + nz * LZ) + 0.24f * (u * LX + v * LY) + 0.13f * leaf;
            value += 0.10f * (top - 0.6f) - 0.16f * smooth(0.35f, 1.0f, v);
            value -= 0.20f * smooth(0.55f, 0.15f, nz) *
                     smooth(-0.2f, 0.6f, nx + ny);  // a dark line between boughs
            p.lay(ramp.at(value), 1);
        }
    return finish(big, cx, foot);
}

/// Skirts of needles, each under the shade of the one above it.
Sprite fir(int seed, const Ramp& ramp, float wide, float tall, int px) {
    const float s = px * TIMES, w = wide * s, h = tall * s;
    const int cols = static_cast<int>(w * 1.2f / TIMES + 2) * TIMES,
              rows = static_cast<int>(h * 1.15f / TIMES + 2) * TIMES;
    Canvas big(cols, rows);
    const float cx = cols / 2.f, foot = rows - 0.05f * h;
    constexpr int SKIRTS = 5;
    for (int k = 0; k < SKIRTS; ++k) {
        const float t = 1.f * k / SKIRTS,
                    half = w / 2 * (1 - 0.80f * t) * (0.92f + 0.16f * chance(k, 0, seed));
        const float bottom = foot - h * (0.07f + 0.72f * t), peak = bottom - h * (0.40f - 0.10f * t);
        for (int y = std::max(0, static_cast<int>(peak) + 1); y < rows; ++y)
            for (int x = 0; x < cols; ++x) {
                const float u = (x - cx) / half;
                if (std::abs(u) >= 1) continue;
                const float teeth = 0.035f * h * std::abs(noise(x / (0.06f * s), 3.f * k, seed + k));
                const float rim = bottom + 0.30f * half * std::sqrt(1 - u * u) - teeth;
                const float down = (y - peak) / (rim - peak);
                if (y > rim || std::abs(u) > 0.08f + 0.98f * quick::power(down, 0.85f)) continue;
                const float needles = noise(x / (0.03f * s), y / (0.07f * s), seed + 9);
                const float value =
                    0.42f - 0.42f * u + 0.20f * (down - 0.5f) + 0.13f * needles + 0.10f * (t - 0.4f);
                big.at(x, y).lay(ramp.at(value), 1);
            }
    }
    return finish(big, cx, foot);
}

/// Some heads above a few leaves.
Sprite flowers(int seed, const Ramp& ramp, int px) {
    const float s = px * TIMES;
    const int side = static_cast<int>(0.6f * px) * TIMES;
    Canvas big(side, side);
    const auto dab = [&](float x, float y, float r, const auto& colour) {
        for (int v = static_cast<int>(y - r); v <= y + r; ++v)
            for (int u = static_cast<int>(x - r); u <= x + r; ++u)
                if (u >= 0 && v >= 0 && u < side && v < side && quick::length(u - x, v - y) < r)
                    big.at(u, v).lay(colour((u + v - x - y) / r), 1);
    };
    for (int i = 0; i < 9; ++i) {
        const float x = side * (0.2f + 0.6f * chance(i, 0, seed)),
                    y = side * (0.35f + 0.5f * chance(i, 1, seed));
        dab(x, y + 0.06f * s, 0.055f * s, [](float d) { return mix(rgb(96, 128, 56), rgb(58, 92, 44), d); });
        dab(x, y, s * (0.035f + 0.02f * chance(i, 2, seed)),
            [&](float d) { return ramp.at(0.7f - 0.3f * d); });
    }
    return finish(big, side / 2.f, side * 0.9f);
}

Sprite reeds(int seed, int px) {
    const float s = px * TIMES;
    const int side = static_cast<int>(0.62f * px) * TIMES;
    Canvas big(side, side);
    for (int i = 0; i < 15; ++i) {
        const float x0 = side * (0.24f + 0.52f * chance(i, 0, seed)),
                    lean = 0.16f * s * (chance(i, 1, seed) - 0.42f);
        const float base = side * (0.82f + 0.14f * chance(i, 2, seed)),
                    high = s * (0.26f + 0.26f * chance(i, 3, seed));
        const Tone tone = mix(rgb(88, 112, 48), rgb(196, 190, 104), chance(i, 4, seed));
        for (float t = 0; t < 1; t += 0.01f) {
            const float x = x0 + lean * t * t, y = base - high * t, half = TIMES * mix(0.55f, 0.22f, t);
            for (int d = static_cast<int>(-half); d <= half; ++d)
                if (x + d >= 0 && x + d < side && y >= 0 && y < side)
                    big.at(static_cast<int>(x + d), static_cast<int>(y)).lay(tone * mix(0.6f, 1.1f, t), 1);
            if (i % 4 == 0 && t > 0.80f)
                for (int d = -2; d <= 2; ++d)
                    if (x + d >= 0 && x + d < side && y >= 0)
                        big.at(static_cast<int>(x + d), static_cast<int>(y)).lay(rgb(112, 72, 42), 1);
        }
    }
    return finish(big, side / 2.f, side * 0.94f);
}

/// A boulder with a flat bright top, a lit and a dark side.
Sprite stone(int seed, int px) {
    const float wide = 0.20f + 0.34f * chance(0, 0, seed) * chance(0, 9, seed), s = px * TIMES;
    const int side = static_cast<int>(wide * px * 1.5f + 3) * TIMES;
    Canvas big(side, side);
    const float c = side / 2.f, r = wide * s / 2;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const float u = (x - c) / r, v = (y - c) / (0.74f * r), d = quick::length(u, v) + 0.001f;
            const float edge = 0.88f + 0.20f * noise(2 * u / d, 2 * v / d, seed);
            if (d > edge) continue;
            const bool top = v < -0.12f - 0.35f * u * u + 0.25f * noise(u * 2, 1, seed + 2);
            const float side_light = u + 0.3f * noise(u * 2, v * 2, seed + 1) < 0.05f ? 0.62f : 0.26f;
            const float value = (top ? 0.86f : side_light) +
                                0.09f * noise(x / (0.04f * s), y / (0.04f * s), seed + 3) -
                                0.12f * smooth(0.5f, 1, v);
            big.at(x, y).lay(
                Ramp{rgb(70, 66, 74), rgb(116, 108, 106), rgb(170, 160, 142), rgb(212, 202, 178)}.at(value),
                1);
        }
    return finish(big, c, c + 0.6f * r);
}

Sprite dead(int seed, int px) {
    const float s = px * TIMES;
    const int side = px * TIMES;
    Canvas big(side, side);
    const auto branch = [&](auto& self, float x, float y, float angle, float length, float thick,
                            int depth) -> void {
        for (float t = 0; t < length; t += 0.7f) {
            const float half = thick * (1 - 0.5f * t / length);
            x += 0.7f * quick::cos(angle), y -= 0.7f * quick::sin(angle);
            angle += 0.03f * (chance(static_cast<int>(t * 3), depth, seed) - 0.5f);
            for (float d = -half; d <= half; ++d)
                if (x + d >= 0 && x + d < side && y >= 0 && y < side)
                    big.at(static_cast<int>(x + d), static_cast<int>(y))
                        .lay(mix(rgb(166, 152, 130), rgb(78, 68, 66), smooth(-half, half, d)), 1);
        }
        if (depth < 3)
            for (int i = 0; i < 2 + (depth == 0); ++i)
                self(self, x, y, angle + 1.3f * (chance(i, depth, seed + 5) - 0.5f) + (i - 0.5f) * 0.7f,
                     length * 0.62f, thick * 0.55f, depth + 1);
    };
    branch(branch, side / 2.f, side * 0.93f, 1.57f, 0.30f * s, 0.035f * s, 0);
    return finish(big, side / 2.f, side * 0.93f);
}

}  // namespace

Sprites::Sprites(int px) {
    constexpr Ramp RAMPS[] = {
        {rgb(22, 44, 30), rgb(46, 84, 38), rgb(104, 142, 48), rgb(178, 196, 84)},        // oak
        {rgb(30, 56, 30), rgb(66, 104, 38), rgb(140, 168, 54), rgb(212, 214, 104)},      // lime
        {rgb(58, 44, 28), rgb(118, 86, 34), rgb(188, 142, 50), rgb(240, 202, 96)},       // amber
        {rgb(34, 60, 54), rgb(78, 114, 86), rgb(142, 172, 124), rgb(214, 224, 180)},     // silver
        {rgb(66, 66, 70), rgb(128, 112, 116), rgb(196, 174, 170), rgb(244, 230, 220)},   // blossom
        {rgb(50, 50, 28), rgb(96, 92, 42), rgb(150, 138, 62), rgb(208, 188, 96)},        // acacia
        {rgb(50, 54, 34), rgb(92, 96, 54), rgb(146, 148, 84), rgb(204, 200, 132)},       // olive
        {rgb(66, 36, 28), rgb(122, 66, 42), rgb(176, 104, 58), rgb(224, 160, 94)},       // rust
        {rgb(14, 36, 32), rgb(30, 70, 44), rgb(76, 120, 56), rgb(150, 176, 82)},         // fir
        {rgb(20, 44, 50), rgb(42, 82, 78), rgb(88, 130, 110), rgb(166, 194, 162)},       // blue fir
        {rgb(26, 50, 58), rgb(60, 92, 98), rgb(136, 162, 172), rgb(232, 240, 246)},      // fir in snow
        {rgb(34, 58, 30), rgb(74, 108, 42), rgb(136, 160, 62), rgb(200, 204, 104)},      // bush
        {rgb(72, 54, 36), rgb(124, 96, 54), rgb(178, 144, 82), rgb(220, 192, 122)},      // dry bush
        {rgb(44, 66, 66), rgb(84, 108, 102), rgb(156, 176, 178), rgb(234, 240, 244)},    // bush in snow
        {rgb(150, 104, 30), rgb(216, 162, 50), rgb(246, 212, 96), rgb(255, 240, 170)},   // golden flowers
        {rgb(120, 30, 34), rgb(186, 52, 44), rgb(228, 92, 66), rgb(250, 150, 112)},      // red ones
        {rgb(60, 60, 130), rgb(104, 104, 186), rgb(152, 156, 224), rgb(208, 214, 250)},  // blue ones
    };
    for (int kind = 0; kind < KINDS; ++kind)
        for (int i = 0; i < EACH; ++i) {
            const int seed = 100 * kind + 7 * i + 1;
            const float k = 0.82f + 0.36f * i / (EACH - 1);  // from small to large
            auto& to = all[kind];
            if (kind >= ACACIA && kind <= RUST)
                to.push_back(leafy(seed, RAMPS[kind], 1.25f * k, 0.86f * k, px));
            else if (kind < FIR)
                to.push_back(leafy(seed, RAMPS[kind], 0.92f * k, 0.98f * k, px));
            else if (kind < BUSH)
                to.push_back(fir(seed, RAMPS[kind], 0.72f * k, 1.22f * k, px));
            else if (kind <= SNOW_BUSH)
                to.push_back(leafy(seed, RAMPS[kind], 0.56f * k, 0.42f * k, px, false));
            else if (kind <= BLUE_FLOWERS)
                to.push_back(flowers(seed, RAMPS[kind], px));
            else if (kind == REEDS)
                to.push_back(reeds(seed, px));
            else if (kind == STONE)
                to.push_back(stone(seed, px));
            else
                to.push_back(dead(seed, px));
        }
}

}  // namespace paint
