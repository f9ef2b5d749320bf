#pragma once

#include "mapview/tree_cover.h"

/// What lies on painted ground under a thing that stands there: its shadow, and worn earth. The ground's
/// trees are drawn once more above it. Those before an army are, too, and would shine where a shadow lies on
/// them.
class GroundShadow {
  public:
    /// Behind the thing's own drawing. Its area is in the coordinates of the thing.
    GroundShadow(Item& thing, const Rect& area);
    /// To draw it.
    Item& ground() { return lying_; }

    /// The thing stands in a layer of map pixels.
    void update(const Item& thing, const TreeCover& trees);

  private:
    const Rect area_;
    Item lying_, unmoved_;
    TreesBefore above_;
};
