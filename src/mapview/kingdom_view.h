#pragma once

#include "mapview/gates.h"

/// The whole kingdom, simple enough to be taken in at a glance: woods, mountains, rivers and gates. Of a big
/// one only rivers, ridges and gates are left, drawn so broad that they are still seen. Painted ground has
/// all but what is built on it: the throne's wall, bridges and gates.
class MapKingdomView : public MapPainter {
  public:
    explicit MapKingdomView(const MapStage& stage);
    void update(const MapFrame& frame) override;

  private:
    void draw_land();
    void draw_rings();
    void draw_wall();
    void draw_scenery();
    void draw_lines();
    void draw_gates();

    const MapStage stage_;
    Item item_;
    Item veils_{&item_}, mountains_{&item_}, waters_{&item_}, signs_{&item_};
    std::uint64_t world_ = 0;
    std::uint64_t forest_ = 0;  ///< its version
    bool is_painted_ = false;   ///< the ground
    bool has_wall_ = false;     ///< on it
    std::vector<GateLook> gates_;
};
