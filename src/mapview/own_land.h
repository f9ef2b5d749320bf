#pragma once

#include "mapview/drag_order.h"
#include "mapview/painter.h"

/// The land on which the player's armies walk faster, around his city. He sees it when he is about to send
/// one.
class MapOwnLand : public MapPainter {
  public:
    MapOwnLand(const MapStage& stage, const std::vector<Id>& chosen, const DragOrder& drawn);
    void update(const MapFrame& frame) override;

  private:
    const MapStage stage_;
    const std::vector<Id>& chosen_;
    const DragOrder& drawn_;
    Item ring_;
};
