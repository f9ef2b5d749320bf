#pragma once

#include "base/math.h"

namespace math {

/// Rises from 0 to 1 between two values, slowly at both ends; falls when the first is the greater one.
constexpr double smoothstep(double from, double to, double v) {
    const double t = clamp((v - from) / (to - from), 0, 1);
    return t * t * (3 - 2 * t);
}

}  // namespace math
