#pragma once

#include <span>
#include <vector>

#include "engine/drawing/mesh.h"

/// What lies inside `area` of the quads is appended to `result`, cut where it must be. So clipping changes no
/// state of the graphics chip, and no batch ends for it.
void clip_quads(std::span<const Corner> quads, const Area& area, std::vector<Corner>& result);
