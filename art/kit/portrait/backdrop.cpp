#include "backdrop.h"

namespace {

struct Tones {
    int light, middle, dark;
};

/// Loose strokes of a wide brush around a light in the upper left.
Vec wash(float u, float v, Tones tones) {
    const float cloud = rough({u * 4 + v, v * 5 - u, 3}), fine = rough({u * 14 + v * 5, v * 12, 7});
    const float far = std::sqrt((u - 0.24F) * (u - 0.24F) + (v - 0.26F) * (v - 0.26F)) +
                      0.34F * (cloud - 0.5F) + 0.10F * (fine - 0.5F);
    const Vec c = mix(colour(tones.light), colour(tones.middle), ramp(0.02F, 0.50F, far));
    return mix(c, colour(tones.dark), ramp(0.38F, 0.85F, far)) * 0.55F;
}

/// Small lights, some out of focus.
float lights(float u, float v, int count, float size, std::uint32_t seed) {
    Dice dice(seed);
    float sum = 0;
    for (int i = 0; i < count; ++i) {
        const float x = dice.roll() - u, y = dice.roll() - v, r = size * dice.roll(0.4F, 1.4F),
                    bright = dice.roll(0.3F, 1);
        sum += bright * ramp(r, r * 0.5F, std::sqrt(x * x + y * y));
    }
    return sum;
}

Vec humans(float u, float v) {
    Vec c = wash(u, v, {0xf3cf95, 0x5d7099, 0x1b2542});
    for (const float at : {0.05F, 0.91F}) {
        const float x = std::abs(u - at - 0.010F * std::sin(v * 9)), hem = 0.80F - 0.7F * x;
        const float in = ramp(0.110F, 0.095F, x) * ramp(hem + 0.02F, hem - 0.02F, v);
        const Vec banner = mix(colour(0x2b54a8) * (0.7F + 0.6F * noise({u * 26, v * 2, 1})), colour(0xd0a04e),
                               ramp(0.022F, 0.012F, std::abs(x - 0.075F)));
        c = mix(c, banner * mix(0.55F, 0.20F, v), 0.60F * in);
    }
    return c;
}

Vec elves(float u, float v) {
    Vec c = wash(u, v, {0xe9efb0, 0x4f8a66, 0x0f2f2c});
    for (const float at : {0.03F, 0.20F, 0.74F, 0.95F}) {
        const float x = std::abs(u - at - 0.025F * std::sin(v * 4 + at * 20)),
                    wide = 0.028F + 0.02F * noise({at * 30, 1, 1});
        c = mix(c, c * 0.45F, 0.65F * ramp(wide, wide * 0.6F, x));
    }
    return c + colour(0xf2f6b0) * (0.55F * lights(u, v, 26, 0.016F, 5));
}

Vec dwarves(float u, float v) {
    Vec c = wash(u, v, {0xffc26a, 0x8a5230, 0x1d1a20});
    for (const float at : {0.02F, 0.86F}) {
        const float x = std::abs(u - at), in = ramp(0.105F, 0.095F, x);
        const float joint = std::abs(v * 5 - std::round(v * 5));
        c = mix(c, c * mix(0.40F, 0.62F, ramp(0.03F, 0.08F, joint)), 0.85F * in);
    }
    return c + colour(0xff9a3c) * (0.9F * lights(u, v, 24, 0.006F, 9));
}

Vec orcs(float u, float v) {
    Vec c = wash(u, v, {0xf7a14e, 0x93322a, 0x221120});
    const float tents = std::min(std::abs(u - 0.05F) * 1.5F + 0.52F, std::abs(u - 0.93F) * 1.7F + 0.45F);
    c = mix(c, colour(0x1d0f16), 0.6F * ramp(tents - 0.01F, tents + 0.02F, v));
    return c + colour(0xffc060) * (1.1F * lights(u, v, 34, 0.006F, 4));
}

}  // namespace

std::function<Vec(float, float)> backdrop(People people) {
    switch (people) {
        case People::HUMANS:
            return humans;
        case People::ELVES:
            return elves;
        case People::DWARVES:
            return dwarves;
        case People::ORCS:
            return orcs;
    }
    return humans;
}

std::function<Vec(float, float)> wilds(int light, int middle, int dark) {
    return [=](float u, float v) { return wash(u, v, {light, middle, dark}); };
}
