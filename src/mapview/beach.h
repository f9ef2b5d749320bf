#pragma once

#include <vector>

#include "mapview/land.h"
#include "mapview/standing.h"

// The sand between a land and the sea. It has four sides, each as long as the land, counted clockwise from
// the upper one.

namespace beach {

inline constexpr Colour SAND = Colour::hex("d8c08a");

/// In cells: so far along a side, and so far inside the land.
Vec2 place(const MapLand& land, int side, double along, double inside);

/// How far the sand reaches into the grass, here more and there less.
double breadth(const MapLand& land, int side, double along);

/// The grass of the dunes, and what the sea has washed up, within an area of cells.
void add_growth(const MapLand& land, const Rect& area, std::vector<Standing>& to);

}  // namespace beach
