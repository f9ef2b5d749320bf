#include "screens/city/grid.h"

#include <algorithm>

namespace city {

const Slot* slot_of(BuildingId key) {
    const auto found = std::ranges::find(SLOTS, key, &Slot::key);
    return found == SLOTS.end() ? nullptr : &*found;
}

std::array<Vec2, 4> diamond(Vec2 middle, double side) {
    const double h = side / 2;
    return {iso(middle + Vec2{-h, -h}), iso(middle + Vec2{h, -h}), iso(middle + Vec2{h, h}),
            iso(middle + Vec2{-h, h})};
}

}  // namespace city
