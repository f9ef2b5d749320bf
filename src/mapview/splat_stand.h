#pragma once

#include "base/picture.h"
#include "kingdom/painted_land.h"

class Kingdom;

/// Painted ground on which somebody still works: a folder of plain pictures in place of a whole set, and in
/// it "splat.json", which lists its tiles.
struct SplatStand {
    std::string folder;
    bool is_flat = false;  ///< its tiles show all there is, and no ground is mixed under them
    bool has_scenery = true;

    /// What is there, under the names that it has in a set.
    PaintedLand set() const;
    std::string path_of(std::string_view name) const;

    /// Bare earth around what stands on a kingdom: a set has a picture of it.
    static Picture worn_earth(const Kingdom& kingdom);
};
