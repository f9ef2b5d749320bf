#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/drawing/recording.h"

/// Cuts a polygon into triangles: `triangles` gets three numbers of points for each. It may be concave and
/// run either way round. One that crosses itself gives something near its shape.
void triangulate(std::span<const Point> polygon, std::vector<std::uint32_t>& triangles);

/// Whether it bends one way only.
bool convex(std::span<const Point> polygon);
