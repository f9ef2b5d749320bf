#pragma once

#include "screens/dev/map_stage.h"

// Kingdoms in which people have lived for a while.

namespace dev {

/// One of this side; always the same. Some of its rulers belong to alliances, which hold gates and holy
/// sites.
Kingdom& settled(int side);
/// The player is one of those who live there, and looks out of his city.
MapView& in_kingdom(Stage& stage, int side);

/// Painted ground around a place, as long as this lives.
class PaintedPlace {
  public:
    PaintedPlace(const Kingdom& kingdom, Vec2 place);
    PaintedPlace(const PaintedPlace&) = delete;
    PaintedPlace& operator=(const PaintedPlace&) = delete;
    ~PaintedPlace();

    /// The folder for `LandPaint::tried`.
    std::string set() const;

  private:
    std::string folder_;
};

}  // namespace dev
