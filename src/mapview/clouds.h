#pragma once

#include "mapview/painter.h"

/// The shadows of clouds that drift over the land.
class MapClouds : public MapPainter {
  public:
    explicit MapClouds(const MapStage& stage) : tile_(stage.land.tile), item_(&stage.layers.clouds) {}
    void update(const MapFrame& frame) override;

  private:
    struct Squares {
        int left = 0, top = 0, right = -1, bottom = -1;
        bool operator==(const Squares&) const = default;
    };
    void draw(const Squares& all);

    const double tile_;
    Item item_;
    Squares drawn_;
};
