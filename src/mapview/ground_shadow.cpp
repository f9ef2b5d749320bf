#include "mapview/ground_shadow.h"

GroundShadow::GroundShadow(Item& thing, const Rect& area) : area_(area), lying_(&thing), unmoved_(&thing) {
    lying_.set_behind(true);
    unmoved_.set_behind(true);
}

void GroundShadow::update(const Item& thing, const TreeCover& trees) {
    unmoved_.set_matrix(thing.matrix().inverse());
    const Rect covered = thing.matrix().around(area_);
    above_.draw(trees, unmoved_, 0, {{covered, covered.top}});
}
