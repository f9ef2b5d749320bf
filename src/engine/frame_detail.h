#pragma once

#include <limits>

/// Frames have at most so many pixels to a unit of the canvas, and are enlarged to the window: to try out how
/// much faster they come then, and how they look.
inline double most_frame_detail = std::numeric_limits<double>::infinity();
