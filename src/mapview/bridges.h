#pragma once

#include "mapview/painter.h"

/// A wooden bridge from bank to bank. `tile` is what makes a cell.
void draw_bridge(Item& item, const Bridge& bridge, double tile);

/// One of timber on stone piers, for painted ground.
void draw_painted_bridge(Item& item, const Bridge& bridge, const MapLand& land);

/// The bridges of all rivers, and the open ways through ridges.
class MapBridges : public MapPainter {
  public:
    explicit MapBridges(const MapStage& stage);
    void update(const MapFrame& frame) override;

  private:
    struct Way {
        const Bridge* bridge;
        bool is_pass;
        Item item;
    };
    void draw(Way& way);

    const MapLand& land_;
    Item item_;
    std::vector<Way> ways_;
    const PaintedLand* paint_ = nullptr;  ///< for which they are shown
};
