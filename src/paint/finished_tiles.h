#pragma once

#include <optional>
#include <string>

#include "kingdom/land_cover.h"

namespace paint {

/// What a painted tile gives to its land.
struct FinishedTile {
    std::string pixels;  ///< its part of the pictures of the whole land
    std::vector<land_cover::Run> cover;
    PaintedLand::File picture;  ///< its own; without bytes when it has none
};

/// They are kept until the whole land is painted: when that is stopped, it goes on from there.
class FinishedTiles {
  public:
    /// `land` tells one painting from others. What another program has begun counts as another one: it may
    /// paint otherwise.
    FinishedTiles(const std::string& folder, const std::string& land);

    /// `name` is that of its picture, which is written before.
    void keep(const std::string& name, const FinishedTile& tile) const;
    /// Nothing when the tile has still to be painted.
    std::optional<FinishedTile> take_up(const std::string& name) const;

  private:
    std::string folder_, painting_;
};

}  // namespace paint
