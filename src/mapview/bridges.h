#pragma once

#include "mapview/painter.h"

/// A wooden bridge from bank to bank. `tile` is what makes a cell.
void draw_bridge(Item& item, const Bridge& bridge, double tile);

/// The bridges of all rivers, and the open ways through ridges.
class MapBridges : public MapPainter {
  public:
    explicit MapBridges(const MapStage& stage);
    void update(const MapFrame& frame) override { item.set_visible(!frame.is_far()); }

  private:
    Item item;
    std::vector<Item> bridges;
};
