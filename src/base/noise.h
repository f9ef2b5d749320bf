#pragma once

#include <cstdint>

/// Smooth seeded randomness over the plane, from about -1 to 1, in which hills and hollows are about
/// 1 / `frequency` wide. Every further octave adds detail: `lacunarity` times finer, `gain` times lower.
///
///     Noise noise{.seed = 7, .frequency = 0.08, .octaves = 3};
///     double height = noise.at(x, y);
struct Noise {
    std::int64_t seed = 0;
    double frequency = 0.01;
    int octaves = 1;
    double lacunarity = 2;
    double gain = 0.5;

    double at(double x, double y) const;

    /// The same kind of noise, repeated every `size` in both directions, for pictures that tile. The
    /// frequency gives way to the nearest one that fits.
    double tiled(double x, double y, double size) const;
};
