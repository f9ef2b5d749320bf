#pragma once

#include "engine/item.h"
#include "mapview/land.h"

/// What all painters of the map go by in one frame. Places and lengths are in map pixels.
struct MapFrame {
    double now = 0;   ///< game time
    double t = 0;     ///< the map's own clock, by which its drawing moves
    double zoom = 1;  ///< pixels of the canvas for one of the map
    int level = 0;    ///< see `MapLens::level`
    Rect view;        ///< what is seen
    bool fx_low = false;

    /// The size of ordinary labels.
    double label_size() const;
    bool is_far() const { return level == 2; }
};

/// Draws one subject of the map, above those that were made before it. It lives as long as the land does, and
/// records anew only what has changed.
class MapPainter {
  public:
    virtual ~MapPainter() = default;
    virtual void update(const MapFrame& frame) = 0;
};
