#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "kingdom/painted_land.h"

/// What stands on the painted tiles and hides armies behind it: trees and rocks, cut in upright strips. All
/// measures are pixels of a tile.
namespace land_cover {

constexpr int STRIP = 6;  ///< its width
constexpr int STRIPS = PaintedLand::TILE_PIXELS / STRIP;

/// Pixels of one strip that belong to one thing.
struct Run {
    std::int16_t x = 0;  ///< the strip's left edge
    std::int16_t top = 0, bottom = 0;
    std::int16_t foot = 0;  ///< where it stands: it hides who stands above
    bool operator==(const Run&) const = default;
};

/// The file for tiles in rows, the topmost first.
std::string write(int columns, int rows, std::span<const std::vector<Run>> tiles);

/// One tile's runs; none where the file is damaged, or has no such tile.
std::vector<Run> read(std::string_view file, int x, int y);

}  // namespace land_cover
