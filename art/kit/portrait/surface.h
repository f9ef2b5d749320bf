#pragma once

#include <functional>
#include <vector>

#include "vec.h"

/// How far a point lies outside of a shape; negative inside.
using Shape = std::function<float(Vec)>;

struct Space {
    Vec low, high;

    static Space around(Vec middle, Vec half) { return {middle - half, middle + half}; }
};

struct Triangle {
    Vec a, b, c;
};

/// The skin of a shape as triangles about as large as a cell. What is thinner than a cell gets lost.
std::vector<Triangle> surface_of(const Shape& shape, Space space, float cell);
