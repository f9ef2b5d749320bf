/*
 * Remembers what has been taken in a frame and tells whether an area is still free. A grid over
 * the view lists who reaches into each field, so a question is compared with near neighbours
 * alone; what belongs to fights lies in a list of its own, searched in full. begin must come
 * first, since it sets the view that the grid divides.
 */
#include "effects/frame_places.h"

#include <algorithm>

void FramePlaces::begin(const Rect& seen) {
    view_ = seen;
    all_.clear();
    of_fights_.clear();
    // Last frame's names stay until the first new one is taken; if that frame had none, they are
    // older still and go now.
    if (!std::exchange(has_names_, false)) of_names_.clear();
    selected_plate = faded = {};
    for (auto& field : fields_) field.clear();
}

/// What lies beside the view belongs to the fields at its edge.
FramePlaces::Fields FramePlaces::fields_of(const Rect& area) const {
    const auto field = [](double at, double from, double to, int count) {
        // Just under 1, so that the right edge falls into column 15 and not 16, which would lie
        // outside the grid.
        return static_cast<int>(math::clamp((at - from) / (to - from), 0, 0.9999) * count);
    };
    return {field(area.left, view_.left, view_.right, COLUMNS),
            field(area.top, view_.top, view_.bottom, ROWS),
            field(area.right, view_.left, view_.right, COLUMNS),
            field(area.bottom, view_.top, view_.bottom, ROWS)};
}

void FramePlaces::take(const Rect& area, Kind kind) {
    if ((kind & FIGHTS) != 0) return of_fights_.push_back({area, kind});
    if ((kind & (label | plate)) != 0) {
        if (!std::exchange(has_names_, true)) of_names_.clear();
        of_names_.push_back(area);
    }
    const auto number = static_cast<std::uint32_t>(all_.size());
    all_.push_back({area, kind});
    const Fields within = fields_of(area);
    for (int row = within.top; row <= within.bottom; ++row)
        for (int column = within.left; column <= within.right; ++column)
            fields_[static_cast<std::size_t>(row * COLUMNS + column)].push_back(number);
}

bool FramePlaces::is_free(const Rect& area, int kinds) const {
    if ((kinds & FIGHTS) != 0)
        for (const Taken& one : of_fights_)
            if ((one.kind & kinds) != 0 && one.area.overlaps(area)) return false;
    const Fields within = fields_of(area);
    for (int row = within.top; row <= within.bottom; ++row)
        for (int column = within.left; column <= within.right; ++column)
            for (const std::uint32_t number : fields_[static_cast<std::size_t>(row * COLUMNS + column)])
                if ((all_[number].kind & kinds) != 0 && all_[number].area.overlaps(area)) return false;
    return true;
}
