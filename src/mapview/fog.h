#pragma once

#include <vector>

#include "base/noise.h"
#include "mapview/painter.h"

/// Clouds over the land that the player has not seen. One picture covers the kingdom; where a piece of fog
/// opens, only that part of it is painted anew.
class MapFog : public MapPainter {
  public:
    explicit MapFog(const MapStage& stage);
    void update(const MapFrame& frame) override;

    /// Places, in cells, around which the ground stays clear: fights in the open.
    void set_clear_spots(std::vector<Vec2> spots);

  private:
    void make_noise();
    void paint_all();
    void paint_changes();
    void paint_around(int column, int row);
    void paint(int column, int row);
    std::uint8_t opacity(int x, int y) const;
    void show();

    const MapLand& land;
    Item item;
    double texels = 1;         ///< for a cell
    std::vector<float> noise;  ///< a tile that repeats
    Fog painted;               ///< what the picture shows
    std::vector<Vec2> clear_spots, painted_spots;
    Picture picture;
    Texture mask;
};

namespace fog_mask {

/// How much of the fog reaches a cell, from 0 to 1, between the middles of the chunks around it.
double share(const Fog& fog, Vec2 cell);

/// How dense it is there: from 0 to 1, with an uneven edge.
double density(double share, double noise);

}  // namespace fog_mask
