#include "kingdom/painted_land.h"

#include "kingdom/kingdom.h"

bool PaintedLand::fits(const Kingdom& kingdom) const {
    const FieldMask* const forest = kingdom.forest();
    return seed == kingdom.seed() && size == kingdom.size() && cells == TILE &&
           fmask == (forest ? forest->digest : "") &&
           geography::geo_ok({geo, geo_shape, geo_v}, kingdom.terrain());
}
