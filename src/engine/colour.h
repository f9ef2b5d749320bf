#pragma once

#include <string_view>

#include "base/picture.h"

/// A colour of straight alpha. As a tint it multiplies, and parts above 1 brighten.
struct Colour {
    float r = 1, g = 1, b = 1, a = 1;

    /// Of six hexadecimal digits: `Colour::hex("e0b85a")`.
    static constexpr Colour hex(std::string_view digits, float alpha = 1) {
        const auto part = [&](int i) { return (16 * digit(digits[i]) + digit(digits[i + 1])) / 255.0F; };
        return {part(0), part(2), part(4), alpha};
    }
    static constexpr Colour of(Pixel p) { return {p.r / 255.0F, p.g / 255.0F, p.b / 255.0F, p.a / 255.0F}; }

    constexpr Colour operator*(const Colour& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    constexpr bool operator==(const Colour&) const = default;

    constexpr Colour with_alpha(float alpha) const { return {r, g, b, alpha}; }
    /// The same colour, `k` times as opaque.
    constexpr Colour faded(float k) const { return {r, g, b, a * k}; }
    constexpr Colour darkened(float k) const { return {r * (1 - k), g * (1 - k), b * (1 - k), a}; }
    constexpr Colour lightened(float k) const {
        return {r + (1 - r) * k, g + (1 - g) * k, b + (1 - b) * k, a};
    }
    constexpr Colour lerp(const Colour& to, float t) const {
        return {r + (to.r - r) * t, g + (to.g - g) * t, b + (to.b - b) * t, a + (to.a - a) * t};
    }

    /// In 8 bits a channel, rounded; parts above 1 are cut off.
    constexpr Pixel pixel() const { return {byte(r), byte(g), byte(b), byte(a)}; }

  private:
    static constexpr int digit(char c) { return c <= '9' ? c - '0' : (c | 32) - 'a' + 10; }
    static constexpr std::uint8_t byte(float part) {
        return static_cast<std::uint8_t>((part < 0 ? 0 : part > 1 ? 1 : part) * 255 + 0.5F);
    }
};

inline constexpr Colour WHITE{};
inline constexpr Colour BLACK{0, 0, 0, 1};
inline constexpr Colour CLEAR{0, 0, 0, 0};
