#pragma once

#include "mapview/painter.h"

/// The sea around the kingdom, and its rivers.
class MapWater : public MapPainter {
  public:
    explicit MapWater(const MapStage& stage);
    void update(const MapFrame& frame) override;

  private:
    void add_river(const WaterLine& river);
    void add_sea();
    Material river_look() const;

    const MapLand& land_;
    Item rivers_, sea_, mouths_;
    std::vector<Item> strips_;
};
