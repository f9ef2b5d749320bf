/*
 * Samples noise over wide grids to check its range, mean, smoothness, dependence on seed and
 * octaves, and the seams of its tiles. The bounds are statistical, but fixed seeds make each run
 * the same.
 */
#include "base/noise.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

TEST(Noise, fills_its_range_smoothly) {
    Noise noise{.seed = 5, .frequency = 0.05};
    double low = 0, high = 0, sum = 0, steepest = 0;
    for (int y = -300; y < 300; ++y) {
        for (int x = -300; x < 300; ++x) {
            double value = noise.at(x, y);
            low = std::min(low, value);
            high = std::max(high, value);
            sum += value;
            // Over a step of 1e-6, a change below 1e-6 means a slope below 1.
            steepest = std::max(steepest, std::abs(noise.at(x + 1e-6, y) - value));
        }
    }
    EXPECT_GE(low, -1);
    EXPECT_LE(high, 1);
    EXPECT_LT(low, -0.8);
    EXPECT_GT(high, 0.8);
    EXPECT_NEAR(sum / 360000, 0, 0.02);
    EXPECT_LT(steepest, 1e-6);  // a jump at the border of a cell would be far larger
}

TEST(Noise, seeds_and_octaves_matter) {
    Noise one{.seed = 1, .frequency = 0.1}, other{.seed = 2, .frequency = 0.1};
    Noise fine{.seed = 1, .frequency = 0.1, .octaves = 3};
    double product = 0, square = 0;
    for (int i = 0; i < 10000; ++i) {
        double x = i * 7.3, y = i * 3.1;
        product += one.at(x, y) * other.at(x, y);
        square += one.at(x, y) * one.at(x, y);
    }
    // The quotient acts as a correlation: near 0 for unrelated seeds, 1 for equal ones.
    EXPECT_LT(std::abs(product / square), 0.05);
    EXPECT_NE(one.at(3, 4), fine.at(3, 4));
}

TEST(Noise, tiles_join) {
    Noise noise{.seed = 3, .frequency = 0.012, .octaves = 4};
    for (double y = 0.25; y < 256; y += 1.7) {
        EXPECT_NEAR(noise.tiled(0, y, 256), noise.tiled(256, y, 256), 1e-12);
        EXPECT_NEAR(noise.tiled(y, -1, 256), noise.tiled(y, 255, 256), 1e-12);
        // Just short of the seam the value may differ by the slope over that last 1e-6, hence the
        // wider tolerance.
        EXPECT_NEAR(noise.tiled(255.999999, y, 256), noise.tiled(0, y, 256), 1e-6);
    }
}

}  // namespace
