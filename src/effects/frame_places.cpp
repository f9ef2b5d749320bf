#include "effects/frame_places.h"

#include <algorithm>

void FramePlaces::begin(const Rect& seen) {
    view = seen;
    all.clear();
    of_fights.clear();
    if (!std::exchange(has_names, false)) of_names.clear();
    selected_plate = faded = {};
    for (auto& field : fields) field.clear();
}

/// What lies beside the view belongs to the fields at its edge.
FramePlaces::Fields FramePlaces::fields_of(const Rect& area) const {
    const auto field = [](double at, double from, double to, int count) {
        return static_cast<int>(math::clamp((at - from) / (to - from), 0, 0.9999) * count);
    };
    return {field(area.left, view.left, view.right, COLUMNS), field(area.top, view.top, view.bottom, ROWS),
            field(area.right, view.left, view.right, COLUMNS),
            field(area.bottom, view.top, view.bottom, ROWS)};
}

void FramePlaces::take(const Rect& area, Kind kind) {
    if ((kind & FIGHTS) != 0) return of_fights.push_back({area, kind});
    if ((kind & (label | plate)) != 0) {
        if (!std::exchange(has_names, true)) of_names.clear();
        of_names.push_back(area);
    }
    const auto number = static_cast<std::uint32_t>(all.size());
    all.push_back({area, kind});
    const Fields within = fields_of(area);
    for (int row = within.top; row <= within.bottom; ++row)
        for (int column = within.left; column <= within.right; ++column)
            fields[static_cast<std::size_t>(row * COLUMNS + column)].push_back(number);
}

bool FramePlaces::is_free(const Rect& area, int kinds) const {
    if ((kinds & FIGHTS) != 0)
        for (const Taken& one : of_fights)
            if ((one.kind & kinds) != 0 && one.area.overlaps(area)) return false;
    const Fields within = fields_of(area);
    for (int row = within.top; row <= within.bottom; ++row)
        for (int column = within.left; column <= within.right; ++column)
            for (const std::uint32_t number : fields[static_cast<std::size_t>(row * COLUMNS + column)])
                if ((all[number].kind & kinds) != 0 && all[number].area.overlaps(area)) return false;
    return true;
}
