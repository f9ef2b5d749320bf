#pragma once

#include "base/noise.h"
#include "kingdom/lands.h"
#include "mapview/painter.h"

/// In a kingdom of rings each land has its colour, and some have dry ground or basalt instead of grass.
class MapSoil : public MapPainter {
  public:
    explicit MapSoil(const MapStage& stage);
    void update(const MapFrame& frame) override;
    void work() override;

    /// The colours of the lands over the whole kingdom, once they are painted.
    const Texture& tints() const { return land_tints; }

  private:
    void work_on_soil();
    Pixel sampled(Vec2 cell) const;
    Pixel smoothed(Vec2 in_samples) const;
    void show_soil();

    const MapLand& land;
    Item tint, soil;
    std::optional<BiomeMask> biome;  ///< until it is done
    Texture land_tints;

    Noise noise;
    Texture dry, basalt;
    // Red where the ground is dry, green where it is basalt; both are gone once it is shown.
    Picture samples, mask;
    int next_row = 0;  ///< of one, then of the other
};
