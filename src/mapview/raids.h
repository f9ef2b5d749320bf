#pragma once

#include "mapview/painter.h"

/// Armies of computer cities that march against the player, and the way that is left to them.
class MapRaids : public MapPainter {
  public:
    explicit MapRaids(const MapStage& stage) : stage_(stage), item_(&stage.layers.marches) {}
    void update(const MapFrame& frame) override;

  private:
    void draw(const IncomingRaid& raid, const MapFrame& frame);

    const MapStage stage_;
    Item item_;
};
