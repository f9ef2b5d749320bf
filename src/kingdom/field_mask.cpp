#include "kingdom/field_mask.h"

#include <algorithm>

bool FieldMask::rect_field(const Rect& area) const {
    const int left = std::max(0, math::to_int(std::floor(area.left)));
    const int top = std::max(0, math::to_int(std::floor(area.top)));
    const int right = std::min(w - 1, math::to_int(std::ceil(area.right)));
    const int bottom = std::min(w - 1, math::to_int(std::ceil(area.bottom)));
    for (int y = top; y <= bottom; ++y)
        for (int x = left; x <= right; ++x)
            if (!is_field({1.0 * x, 1.0 * y})) return false;
    return true;
}
