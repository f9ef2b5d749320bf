#include "mapview/ground_shadow.h"

GroundShadow::GroundShadow(Item& thing, const Rect& area) : area(area), lying(&thing), unmoved(&thing) {
    lying.set_behind(true);
    unmoved.set_behind(true);
}

void GroundShadow::update(const Item& thing, const TreeCover& trees, double zoom) {
    if (zoom < LandPaint::NEAR) return above.clear();
    unmoved.set_matrix(thing.matrix().inverse());
    const Rect covered = thing.matrix().around(area);
    above.draw(trees, unmoved, 0, {{covered, covered.top}});
}
