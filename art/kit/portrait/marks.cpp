#include "marks.h"

#include <array>

#include "shapes.h"

Mark scar(Vec from, Vec to) {
    return [=](Look& look, Vec p) {
        if (p.z < 0.2F) return;
        const Vec flat{p.x, p.y, 0};
        const float jagged = 0.012F * std::sin(p.y * 40);
        const float d =
            limb(flat + Vec{jagged, 0, 0}, from * Vec{1, 1, 0}, to * Vec{1, 1, 0}, 0.012F, 0.005F);
        look.colour = mix(look.colour, look.colour * Vec{1.25F, 1.05F, 1.0F} + Vec{0.08F, 0.05F, 0.05F},
                          ramp(0.014F, 0.0F, d));
        look.colour = mix(look.colour, look.colour * Vec{0.75F, 0.5F, 0.48F},
                          ramp(0.012F, 0.0F, std::abs(d - 0.016F)) * 0.6F);
    };
}

Mark freckles(float many) {
    return [=](Look& look, Vec p) {
        const float where = spot(folded(p), {0.30F, -0.24F, 0.78F}, 0.34F);
        // At most one round spot in each small cube; these stand askew, so that no rows are seen.
        const Vec q = Vec{p.x + 0.6F * p.y, p.y - 0.5F * p.x + 0.3F * p.z, p.z + 0.4F * p.x} / 0.050F;
        const Vec cube{std::floor(q.x), std::floor(q.y), std::floor(q.z)};
        const auto chance = [&](float i) {
            return clamp(2 * noise(cube * 1.7F + Vec{i, 0.5F * i, 0}) - 0.5F);
        };
        const Vec middle = cube + Vec{chance(31), chance(62), chance(93)} * 0.5F + Vec{0.25F, 0.25F, 0.25F};
        const float size = 0.08F + 0.38F * chance(124);
        look.colour = mix(look.colour, look.colour * Vec{0.66F, 0.44F, 0.32F},
                          ramp(size, 0.5F * size, length(q - middle)) * clamp(where * many * 1.2F));
    };
}

Mark soot(Vec at, float size) {
    return [=](Look& look, Vec p) {
        look.colour = mix(look.colour, colour(0x2a2220),
                          0.75F * clamp(spot(p, at, size) * 1.6F * rough(p * 7) * 1.6F - 0.2F));
    };
}

Mark stripes(int shade) {
    return [c = colour(shade)](Look& look, Vec p) {
        const float x = std::abs(p.x);
        for (const float y : {-0.20F, -0.31F}) {
            const float across = std::abs(p.y - y + 0.22F * (x - 0.45F)) + 0.012F * noise(p * 20);
            look.colour =
                mix(look.colour, c,
                    0.85F * ramp(0.040F, 0.022F, across) * ramp(0.24F, 0.29F, x) * ramp(0.68F, 0.60F, x));
        }
    };
}

Mark band(int shade, float low, float high) {
    return [=, c = colour(shade)](Look& look, Vec p) {
        const float edge = 0.05F * (noise(p * 9) - 0.5F);
        look.colour = mix(look.colour, c,
                          0.8F * ramp(low - 0.02F, low + 0.02F, p.y + edge) *
                              ramp(high + 0.02F, high - 0.02F, p.y + edge) * (p.z > 0));
    };
}

Mark runes(int shade) {
    return [c = colour(shade) * 1.6F](Look& look, Vec p) {
        if (p.z < 0) return;
        struct Line {
            Vec a, b;
        };
        static const std::array<Line, 13> LINES{{{{0, 0.34F, 0}, {0, 0.72F, 0}},
                                                 {{0, 0.72F, 0}, {0.14F, 0.60F, 0}},
                                                 {{0, 0.58F, 0}, {0.14F, 0.46F, 0}},
                                                 {{-0.14F, 0.50F, 0}, {0, 0.40F, 0}},
                                                 {{0.30F, 0.40F, 0}, {0.30F, 0.66F, 0}},
                                                 {{0.30F, 0.66F, 0}, {0.42F, 0.54F, 0}},
                                                 {{-0.30F, 0.40F, 0}, {-0.30F, 0.66F, 0}},
                                                 {{-0.30F, 0.53F, 0}, {-0.42F, 0.62F, 0}},
                                                 {{-0.30F, 0.53F, 0}, {-0.42F, 0.44F, 0}},
                                                 {{0.34F, -0.20F, 0}, {0.34F, -0.40F, 0}},
                                                 {{0.34F, -0.28F, 0}, {0.46F, -0.20F, 0}},
                                                 {{-0.34F, -0.20F, 0}, {-0.34F, -0.40F, 0}},
                                                 {{-0.34F, -0.32F, 0}, {-0.46F, -0.24F, 0}}}};
        float d = 1;
        for (const Line& line : LINES) d = std::min(d, limb({p.x, p.y, 0}, line.a, line.b, 0));
        if (d < 0.014F) look = {c, Stuff::GLOW, 0};
        look.colour += c * (0.30F * std::exp(-d / 0.05F));
    };
}

Mark hide(int shade, float size) {
    return [=, c = colour(shade)](Look& look, Vec p) {
        look.colour = mix(look.colour, c, ramp(0.45F, 0.68F, rough(p * size)) * 0.7F);
    };
}
