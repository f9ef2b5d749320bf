#pragma once

#include <vector>

#include "mapview/host.h"

/// The parts of the canvas that the HUD covers, so that no text of the map lies under it. In the whole
/// kingdom they are broad bands, within which nothing moves.
std::vector<Rect> hud_areas(const MapHost& host, Vec2 canvas, bool is_far);
