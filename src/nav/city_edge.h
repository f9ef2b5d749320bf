#pragma once

#include <vector>

#include "base/geometry.h"

/// The border around a city's picture that squads don't cross. It reaches deeper below the city, since the
/// picture of a squad rises above the place where it stands.
namespace city_edge {

/// All places relative to the city's centre where the picture of a squad would meet the city's.
Rect city_keep_out();

/// How far from the centre the border lies in a direction.
double city_edge_r(Vec2 way);

/// Whether a place lies inside the border, or inside one that is wider by `grow` on every side.
bool in_city_edge(Vec2 p, Vec2 city, double grow = 0);

/// Cuts a way that ends at a city's centre short at its border.
std::vector<Vec2> city_edge_path(std::vector<Vec2> path);

}  // namespace city_edge
