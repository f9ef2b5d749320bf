#pragma once

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>
#include <vector>

/// Colours, noise and canvases: what every painter of the land uses. All of it gives the same picture on
/// every machine.
namespace paint {

/// Four digits are enough for a picture, so these are several times faster than the functions of `math`.
/// They consist of sums, products and roots, which no compiler rounds in its own way.
namespace quick {

inline float length(float x, float y) { return std::sqrt(x * x + y * y); }

inline float power_of_2(float x) {
    x = std::clamp(x, -60.f, 60.f);
    const float whole = std::floor(x), t = x - whole;
    const float part = 1 + t * (0.6931472f + t * (0.2402265f + t * (0.0555041f + t * 0.0096181f)));
    return part * std::bit_cast<float>((static_cast<std::int32_t>(whole) + 127) << 23);
}

inline float log_2(float x) {  // of what is above 0
    const auto bits = std::bit_cast<std::int32_t>(x);
    const float m = std::bit_cast<float>((bits & 0x7FFFFF) | 0x3F800000), t = (m - 1) / (m + 1), q = t * t;
    return static_cast<float>((bits >> 23) - 127) +
           2.885390f * t * (1 + q * (0.3333333f + q * (0.2f + q * (0.1428571f + q * 0.1111111f))));
}

inline float exp(float x) { return power_of_2(1.442695f * x); }
inline float power(float x, float y) { return x <= 0 ? 0 : power_of_2(y * log_2(x)); }

inline float tanh(float x) {
    const float e = exp(2 * std::clamp(x, -9.f, 9.f));
    return (e - 1) / (e + 1);
}

inline float sin(float x) {
    x = x * 0.15915494f;
    x = 6.2831853f * (x - std::floor(x + 0.5f));  // -pi to pi
    if (x > 1.5707963f) x = 3.1415927f - x;
    if (x < -1.5707963f) x = -3.1415927f - x;
    const float q = x * x;
    return x * (1 - q * (0.16666667f - q * (0.00833333f - q * (0.00019841f - q * 0.00000276f))));
}
inline float cos(float x) { return sin(x + 1.5707963f); }

}  // namespace quick

constexpr float mix(float a, float b, float t) { return a + (b - a) * t; }

/// From 0 to 1, as pictures hold it.
inline std::uint8_t byte(float v) { return static_cast<std::uint8_t>(std::clamp(v, 0.f, 1.f) * 255 + 0.5f); }

/// Rises smoothly from 0 to 1 between two values; falls when the first is the greater one.
inline float smooth(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

/// A colour from 0 to 1. Painters mix by eye, so it stays as screens show it.
struct Tone {
    float r = 0, g = 0, b = 0;
    constexpr Tone operator+(Tone o) const { return {r + o.r, g + o.g, b + o.b}; }
    constexpr Tone operator*(Tone o) const { return {r * o.r, g * o.g, b * o.b}; }
    constexpr Tone operator*(float k) const { return {r * k, g * k, b * k}; }
};
constexpr Tone rgb(int r, int g, int b) { return {r / 255.f, g / 255.f, b / 255.f}; }
constexpr Tone mix(Tone a, Tone b, float t) { return a * (1 - t) + b * t; }

/// Warm where light falls (1), cool where it doesn't (-1).
inline Tone lit(Tone colour, float light) {
    constexpr Tone WARM{1.20f, 1.13f, 0.92f}, COOL{0.60f, 0.72f, 0.86f};
    light = std::clamp(light, -1.f, 1.f);
    return light > 0 ? mix(colour, colour * WARM, light) : mix(colour, colour * COOL, -light);
}

/// For each unit of height a shadow reaches so far to the right and down, as the game's own shadows do.
constexpr float SHADOW_RIGHT = 0.75f, SHADOW_DOWN = 0.42f;

inline std::uint32_t dice(int x, int y, int seed) {
    std::uint32_t h = static_cast<std::uint32_t>(x) * 0x9E3779B1u ^
                      static_cast<std::uint32_t>(y) * 0x85EBCA77u ^
                      static_cast<std::uint32_t>(seed) * 0xC2B2AE3Du;
    h = (h ^ (h >> 15)) * 0x2C1B3C6Du;
    h = (h ^ (h >> 12)) * 0x297A2D39u;
    return h ^ (h >> 15);
}
/// From 0 to 1, the same for the same place.
inline float chance(int x, int y, int seed) {
    return static_cast<float>(dice(x, y, seed) >> 8) * (1.f / 16777216);
}

/// Rounded down; a library's function takes longer than all the rest of the noise.
inline int whole(float x) {
    const int i = static_cast<int>(x);
    return i - (x < static_cast<float>(i));
}

/// Smooth noise from about -1 to 1; its hills are one unit wide.
inline float noise(float x, float y, int seed) {
    const int ix = whole(x), iy = whole(y);
    x -= static_cast<float>(ix), y -= static_cast<float>(iy);
    const auto corner = [&](int dx, int dy) {
        const std::uint32_t h = dice(ix + dx, iy + dy, seed);
        const float gx = static_cast<float>(h & 0xFFFF) * (2.f / 65535) - 1,
                    gy = static_cast<float>(h >> 16) * (2.f / 65535) - 1;
        return gx * (x - static_cast<float>(dx)) + gy * (y - static_cast<float>(dy));
    };
    const float u = x * x * x * (x * (x * 6 - 15) + 10), v = y * y * y * (y * (y * 6 - 15) + 10);
    return 1.7f * mix(mix(corner(0, 0), corner(1, 0), u), mix(corner(0, 1), corner(1, 1), u), v);
}
inline float noise(float x, float y, int seed, int octaves) {
    float sum = 0, height = 1;
    for (int i = 0; i < octaves; ++i, height *= 0.5f, x = x * 2.03f + 17, y = y * 2.03f - 9)
        sum += height * noise(x, y, seed + i);
    return sum;
}

/// Colour with an opacity. It is held multiplied by it, so that scaling down leaves no dark edges.
struct Paint {
    Tone c;
    float a = 0;
    void lay(Tone colour, float alpha) {
        c = mix(c, colour, alpha);
        a += (1 - a) * alpha;
    }
    void lay(const Paint& top) {
        c = c * (1 - top.a) + top.c;
        a = a * (1 - top.a) + top.a;
    }
};
inline Paint mix(const Paint& a, const Paint& b, float t) { return {mix(a.c, b.c, t), mix(a.a, b.a, t)}; }

template <class T>
struct Grid {
    int width = 0, height = 0;
    std::vector<T> cells;

    Grid() = default;
    Grid(int w, int h, T fill = {})
        : width(w), height(h), cells(static_cast<std::size_t>(w) * static_cast<std::size_t>(h), fill) {}

    T& at(int x, int y) { return cells[place(x, y)]; }
    const T& at(int x, int y) const { return cells[place(x, y)]; }
    /// The nearest one where the place lies outside.
    const T& near(int x, int y) const {
        return at(std::clamp(x, 0, width - 1), std::clamp(y, 0, height - 1));
    }

  private:
    std::size_t place(int x, int y) const {
        return static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x);
    }
};
using Canvas = Grid<Paint>;

/// A canvas so many times smaller.
inline Canvas shrink(const Canvas& big, int times) {
    Canvas small(big.width / times, big.height / times);
    const float share = 1.f / static_cast<float>(times * times);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            Paint sum;
            for (int i = 0; i < times * times; ++i) {
                const Paint& p = big.at(x * times + i % times, y * times + i / times);
                sum.c = sum.c + p.c, sum.a += p.a;
            }
            small.at(x, y) = {sum.c * share, sum.a * share};
        }
    return small;
}

}  // namespace paint
