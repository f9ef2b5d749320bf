#pragma once

#include "paint/brush.h"

namespace paint {

/// A grid with one value for each cell, read as a smooth surface: masks lose their steps.
float spline(const Grid<float>& g, float x, float y);

/// Each value becomes the mean of those up to `radius` away on either side, so many times.
Grid<float> blurred(Grid<float> g, int radius, int times);

}  // namespace paint
