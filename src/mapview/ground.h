#pragma once

#include "mapview/painter.h"

/// Grass, the sand around it, the paths from the city to what lies near, and bushes.
class MapGround : public MapPainter {
  public:
    explicit MapGround(const MapStage& stage);
    /// Begins to make its pictures, so that the land opens at once.
    static void read_ahead();
    void update(const MapFrame& frame) override;
    void work() override;

  private:
    void draw_land();
    void draw_beach(int side, double start);
    void draw_bushes();
    void find_sites();
    void draw_paths();

    const MapLand& land_;
    Item item_;
    Item sea_{&item_}, soil_{&item_}, paths_{&item_}, thicket_{&item_};
    Item shore_;  ///< above the soils of the lands, which would end in a straight line
    std::vector<Item> beaches_, bushes_;
    std::uint64_t world_ = 0;
    std::vector<Vec2> sites_, led_to_;  ///< now, and when the paths were drawn; the home comes first
};
