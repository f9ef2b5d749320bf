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
    const Texture& tints() const { return land_tints_; }

  private:
    void work_on_soil();
    Pixel sampled(Vec2 cell) const;
    Pixel smoothed(Vec2 in_samples) const;
    void show_soil();

    const MapLand& land_;
    Item tint_, soil_;
    std::optional<BiomeMask> biome_;  ///< until it is done
    Texture land_tints_;

    Noise noise_;
    Texture dry_, basalt_;
    // Red where the ground is dry, green where it is basalt; both are gone once it is shown.
    Picture samples_, mask_;
    int next_row_ = 0;  ///< of one, then of the other
};
