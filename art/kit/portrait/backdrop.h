#pragma once

#include "figure.h"

/// Each people is painted before its own land: an evening with banners, a wood full of light, a hall with
/// a forge, a camp at night.
std::function<Vec(float, float)> backdrop(People people);
