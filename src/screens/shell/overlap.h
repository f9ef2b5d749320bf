#pragma once

#include <algorithm>

#include "base/geometry.h"

/// What two of them share; empty when they only touch.
constexpr Rect common_part(const Rect& a, const Rect& b) {
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
            std::min(a.bottom, b.bottom)};
}
/// How much of one the other covers.
constexpr double overlap(const Rect& a, const Rect& b) {
    const Rect common = common_part(a, b);
    return common.empty() ? 0 : common.width() * common.height();
}
