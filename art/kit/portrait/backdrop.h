#pragma once

#include "figure.h"

/// Each people is painted before its own land: an evening with banners, a wood full of light, a hall with
/// a forge, a camp at night.
std::function<Vec(float, float)> backdrop(People people);
/// Where no people lives: a light in the upper left, and what becomes of it.
std::function<Vec(float, float)> wilds(int light, int middle, int dark);
