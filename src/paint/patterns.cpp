#include "paint/patterns.h"

#include <array>

#include "paint/brush.h"

namespace paint {

namespace {

constexpr int SIDE = 1024, VARIATION_SIDE = 256;
constexpr float K = SIDE / 512.f;  // sizes below are for half as fine a pattern
using Shares = std::array<float, GROUND_KINDS>;

/// Noise that repeats after `n` units.
float tiled(float x, float y, int n, int seed) {
    const float size = static_cast<float>(n), u = x / size, v = y / size;
    return (noise(x, y, seed) * (1 - u) + noise(x - size, y, seed) * u) * (1 - v) +
           (noise(x, y - size, seed) * (1 - u) + noise(x - size, y - size, seed) * u) * v;
}

class Pattern {
  public:
    Grid<Shares> paint() {
        lay_noise();
        grass();
        earth();
        for (int i = 0; i < 2600; ++i) {  // stones, each with its shadow
            const float x = SIDE * any(i, 0, 4), y = SIDE * any(i, 1, 4),
                        r = K * (2 + 7 * any(i, 2, 4) * any(i, 3, 4));
            dab(SCREE, x + 0.35f * r, y + 0.1f * r, r * 1.1f, 0.7f, 0.28f, 0.7f);
            dab(SCREE, x, y, r, 0.7f, 0.52f + 0.16f * any(i, 4, 4), 0.95f);
        }
        for (int i = 0; i < 2200; ++i)
            dab(MOSS, SIDE * any(i, 0, 5), SIDE * any(i, 1, 5), K * (2 + 6 * any(i, 2, 5)), 0.6f,
                0.36f + 0.32f * any(i, 3, 5), 0.6f);
        center();
        return std::move(grid_);
    }

  private:
    static float any(int i, int n, int seed) { return chance(i, n, seed); }
    float& at(float x, float y, int kind) {
        return grid_.at(whole(x) & (SIDE - 1), whole(y) & (SIDE - 1))[static_cast<std::size_t>(kind)];
    }

    void lay_noise() {
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                const auto t = [&](int per_cell, int seed) {
                    const float k = static_cast<float>(per_cell * Patterns::CELLS) / SIDE;
                    return tiled(static_cast<float>(x) * k, static_cast<float>(y) * k,
                                 Patterns::CELLS * per_cell, seed);
                };
                Shares& s = grid_.at(x, y);
                s[GRASS] += 0.05f * t(1, 1) + 0.05f * t(3, 2);
                s[EARTH] += 0.07f * t(1, 3) + 0.07f * t(4, 4) + 0.05f * t(12, 5);
                s[SCREE] += 0.06f * t(2, 6);
                s[MOSS] += 0.10f * t(2, 7) + 0.09f * t(5, 8);
            }
    }

    /// A soft spot, a little darker on its right.
    void dab(int kind, float x, float y, float r, float flat, float value, float alpha) {
        for (int j = static_cast<int>(-r * flat - 1); static_cast<float>(j) <= r * flat + 1; ++j)
            for (int i = static_cast<int>(-r - 1); static_cast<float>(i) <= r + 1; ++i) {
                const float dx = static_cast<float>(i) / r, dy = static_cast<float>(j) / (r * flat);
                float& to = at(x + static_cast<float>(i), y + static_cast<float>(j), kind);
                to = mix(to, value - 0.10f * dx, alpha * smooth(1.1f, 0.6f, quick::length(dx, dy)));
            }
    }

    /// Soft dabs below, then blades in tufts, dark at the foot and bright at the tip.
    void grass() {
        for (int i = 0; i < 1500; ++i)
            dab(GRASS, SIDE * any(i, 0, 1), SIDE * any(i, 1, 1), K * (5 + 10 * any(i, 2, 1)), 0.5f,
                0.5f + 0.16f * (any(i, 3, 1) - 0.5f), 0.5f);
        for (int i = 0; i < 1500; ++i) {
            const float x = SIDE * any(i, 0, 2), y = SIDE * any(i, 1, 2),
                        strong = 0.35f + 0.65f * any(i, 2, 2) * any(i, 3, 2);
            const int blades = 4 + static_cast<int>(5 * any(i, 4, 2));
            dab(GRASS, x + 3 * K, y - K, 6 * K, 0.45f, 0.34f, 0.55f * strong);
            for (int b = 0; b < blades; ++b) {
                const float aside = static_cast<float>(b) - static_cast<float>(blades) / 2,
                            lean = aside * 1.6f + 2 * any(i, 10 + b, 2) - 1, high = 7 + 8 * any(i, 30 + b, 2);
                for (int step = 0; step < 30; ++step) {
                    const float t = static_cast<float>(step) / 30;
                    const float bx = x + K * (aside * 1.3f + lean * t * t), by = y - K * high * t;
                    for (int d = 0; d < (t < 0.45f ? 3 : t < 0.8f ? 2 : 1); ++d) {
                        float& to = at(bx + static_cast<float>(d), by, GRASS);
                        to = mix(to, 0.42f + 0.34f * t, 0.85f * strong);
                    }
                }
            }
        }
    }

    /// Crumbs on dry earth that breaks in plates.
    void earth() {
        for (int i = 0; i < 900; ++i)
            dab(EARTH, SIDE * any(i, 0, 3), SIDE * any(i, 1, 3), K * (1.5f + 3 * any(i, 2, 3) * any(i, 3, 3)),
                0.7f, 0.40f + 0.34f * any(i, 4, 3), 0.8f);
        constexpr int PLATE = SIDE / 32;
        for (int y = 0; y < SIDE; ++y)
            for (int x = 0; x < SIDE; ++x) {
                float first = 1e9f, second = 1e9f;
                for (int b = y / PLATE - 1; b <= y / PLATE + 1; ++b)
                    for (int a = x / PLATE - 1; a <= x / PLATE + 1; ++a) {
                        const int u = a & (SIDE / PLATE - 1), v = b & (SIDE / PLATE - 1);
                        const float dx = (static_cast<float>(a) + any(u, v, 6)) * PLATE -
                                         static_cast<float>(x),
                                    dy = (static_cast<float>(b) + any(u, v, 7)) * PLATE -
                                         static_cast<float>(y),
                                    d = quick::length(dx, 1.4f * dy);
                        if (d < first)
                            second = first, first = d;
                        else
                            second = std::min(second, d);
                    }
                float& to = grid_.at(x, y)[EARTH];
                const float gap = (second - first) / K;
                const float broken = smooth(
                    -0.1f, 0.5f,
                    tiled(static_cast<float>(x) / PLATE, static_cast<float>(y) / PLATE, SIDE / PLATE, 9));
                to = mix(to, 0.30f, 0.20f * broken * smooth(2.2f, 0.6f, gap));
                to += 0.03f * broken * smooth(1.5f, 2.5f, gap) * smooth(5, 2.5f, gap);
            }
    }

    /// Patterns whose mean is the middle leave the colour map's brightness alone.
    void center() {
        Shares mean{};
        for (const Shares& s : grid_.cells)
            for (std::size_t k = 0; k < mean.size(); ++k) mean[k] += s[k] / (1.f * SIDE * SIDE);
        for (Shares& s : grid_.cells)
            for (std::size_t k = 0; k < mean.size(); ++k) s[k] = std::clamp(s[k] + 0.5f - mean[k], 0.f, 1.f);
    }

    Grid<Shares> grid_{SIDE, SIDE, {0.5f, 0.5f, 0.5f, 0.5f}};
};

}  // namespace

Patterns::Patterns() : kinds(SIDE, SIDE), variation(VARIATION_SIDE, VARIATION_SIDE) {
    const Grid<Shares> grid = Pattern().paint();
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const Shares& s = grid.at(x, y);
            const auto value = [](float v) {  // in few steps, which pack closer
                return static_cast<std::uint8_t>((byte(v) & ~3) | 2);
            };
            kinds.at(x, y) = {value(s[GRASS]), value(s[EARTH]), value(s[SCREE]), value(s[MOSS])};
        }
    for (int y = 0; y < VARIATION_SIDE; ++y)
        for (int x = 0; x < VARIATION_SIDE; ++x) {
            const auto wave = [&](int wide, int seed) {
                const float k = 1.f / static_cast<float>(wide);
                return tiled(static_cast<float>(x) * k, static_cast<float>(y) * k, VARIATION_SIDE / wide,
                             seed);
            };
            const std::uint8_t v = byte(0.5f + 0.4f * wave(32, 60) + 0.2f * wave(8, 61));
            variation.at(x, y) = {v, v, v, 255};
        }
}

}  // namespace paint
