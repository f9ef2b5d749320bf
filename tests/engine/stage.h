#pragma once

#include <gtest/gtest.h>

#include <ostream>

#include "engine/canvas.h"

/// It is never closed: what the system's libraries keep for it would count as lost memory.
inline Window& stage_window() {
    static Window& window = *new Window({.title = "tests", .width = 1600, .height = 900, .display = false});
    return window;
}

/// The canvas on which all tests draw, without a display; one unit is one pixel.
inline Canvas& stage() {
    static Canvas& canvas = *new Canvas(stage_window());
    return canvas;
}

/// What an item draws into a small picture, pixel for unit.
inline Picture drawn(const Item& item, int width = 64, int height = 64) {
    return stage().paint_picture(item, width, height);
}

inline void PrintTo(Pixel p, std::ostream* out) {
    *out << '(' << int{p.r} << ' ' << int{p.g} << ' ' << int{p.b} << ' ' << int{p.a} << ')';
}

/// The same colour but for rounding.
inline testing::AssertionResult near(Pixel seen, Pixel wanted, int by = 2) {
    for (const auto part : {&Pixel::r, &Pixel::g, &Pixel::b, &Pixel::a})
        if (std::abs(seen.*part - wanted.*part) > by)
            return testing::AssertionFailure()
                   << testing::PrintToString(seen) << " instead of " << testing::PrintToString(wanted);
    return testing::AssertionSuccess();
}

inline constexpr Colour RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1};

/// A picture of 4 x 4 pixels: red, green, blue and white quarters.
inline Picture quarters() {
    Picture picture(4, 4, WHITE.pixel());
    picture.fill(0, 0, 2, 2, RED.pixel());
    picture.fill(2, 0, 2, 2, GREEN.pixel());
    picture.fill(0, 2, 2, 2, BLUE.pixel());
    return picture;
}
