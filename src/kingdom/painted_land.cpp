#include "kingdom/painted_land.h"

#include <algorithm>

#include "kingdom/kingdom.h"

bool PaintedLand::fits(const Kingdom& kingdom) const {
    const FieldMask* const forest = kingdom.forest();
    return seed == kingdom.seed() && size == kingdom.size() && cells == TILE &&
           fmask == (forest ? forest->digest : "") &&
           geography::geo_ok({geo, geo_shape, geo_v}, kingdom.terrain());
}

bool PaintedLand::has(const Bridge& bridge) const {
    const Vec2 middle = (bridge.a + bridge.b) / 2;
    return std::ranges::any_of(bridges_in_ground, [middle](Vec2 p) { return p.distance(middle) < 1; });
}

bool PaintedLand::has_gate(const Bridge& gate) const {
    return std::ranges::any_of(gates_in_ground, [&](Vec2 p) { return is_gate(gate, p); });
}
