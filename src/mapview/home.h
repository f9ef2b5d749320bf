#pragma once

#include "mapview/ground_shadow.h"
#include "mapview/painter.h"

/// A city that leaves its place for another one.
struct CityMove {
    Vec2 from;                 ///< in cells
    double started_at = -1e9;  ///< game time

    static constexpr double OUT = 0.9, LAND = 0.4, DUST = 0.8;  ///< seconds
};

/// The player's own city. It stays large enough to be found at every zoom.
class MapHome : public MapPainter {
  public:
    MapHome(const MapStage& stage, const CityMove& move);
    void update(const MapFrame& frame) override;

    static double size(double zoom) { return std::max(260.0, 70 / std::max(zoom, 0.01)); }

  private:
    void record();
    void add_label(const MapFrame& frame, Vec2 home, double size);
    void draw_leaving(double age, double size);
    void draw_landing(double since, Vec2 home, double size);

    const MapStage stage_;
    const CityMove& move_;
    Texture picture_;
    Item city_;
    std::optional<GroundShadow> shadow_;             ///< on painted ground
    bool is_recorded_ = false, is_painted_ = false;  ///< the city, and the ground under it
    double foot_ = 0;            ///< so far below its place armies stand before it, in shares of its size
    Item* stands_on_ = nullptr;  ///< the layer
    Item leaving_, landing_;
};
