#pragma once

#include <vector>

#include "base/noise.h"
#include "mapview/painter.h"

/// Clouds over the land that the player has not seen. They thin out over the sea. One picture covers the
/// kingdom; where a piece of fog opens, only that part of it is painted anew. Around fights in the open the
/// ground is clear.
class MapFog : public MapPainter {
  public:
    explicit MapFog(const MapStage& stage);
    void update(const MapFrame& frame) override;

  private:
    /// Chunks from the first ones up to the last ones, which are not part of it. Those around the land count,
    /// too.
    struct Chunks {
        int left, top, right, bottom;
    };

    void make_noise();
    void paint_all();
    void paint_changes(std::span<const Vec2> fields);
    void paint_around(int place);
    Picture paint(const Chunks& chunks) const;
    int texel(int chunk) const;  ///< the first one of its column or row
    std::uint8_t opacity(int x, int y) const;
    void show();
    void tell(bool all, double start) const;

    const MapLand& land_;
    const MapTrials& trials_;
    Item item_;
    double texels_ = 1;           ///< for a cell
    std::vector<float> noise_;    ///< a tile that repeats,
    std::vector<Pixel> colours_;  ///< and what it looks like
    Fog painted_;                 ///< what the picture shows,
    std::vector<Vec2> clear_;     ///< with the fights that are seen in it, in cells
    Texture mask_;
};

namespace fog_mask {

/// How much of the fog reaches a cell, from 0 to 1, between the middles of the chunks around it.
double share(const Fog& fog, Vec2 cell);

/// How dense it is there: from 0 to 1, with an uneven edge.
double density(double share, double noise);

/// How much of it is left so many cells from the land.
double over_sea(double distance, double noise);

}  // namespace fog_mask
