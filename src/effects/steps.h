#pragma once

#include <cmath>

#include "base/hash.h"
#include "base/math.h"

// Small functions by which effects move and scatter.

/// A number for a number, always the same and never negative.
constexpr int scatter(int n) {
    return static_cast<int>(hash::mix(static_cast<std::uint32_t>(n) + 0x9e3779b97f4a7c15) >> 33);
}

inline double fraction(double v) { return v - std::floor(v); }

constexpr double share(double v) { return math::clamp(v, 0, 1); }

constexpr float alpha(double v) { return static_cast<float>(v < 0 ? 0 : v > 1 ? 1 : v); }
