#include "base/noise.h"

#include "base/hash.h"
#include "base/math.h"

namespace {

/// Lattice coordinates are multiplied by these and added up: a number of its own for every corner.
constexpr std::uint32_t COLUMN = 0x9e3779b1, ROW = 0x85ebca77;

/// The rise at (x, y), measured from a corner, of the slope that this corner has.
double slope(std::uint32_t corner, double x, double y) {
    struct Direction {
        double x, y;
    };
    // Sixteen directions, none along an axis, where the lattice would show. Their length makes the noise
    // reach 1.
    constexpr double A = 1.3870398453221475, B = 1.1758756024193588, C = 0.7856949583871022,
                     D = 0.2758993792829431;
    static constexpr Direction DIRECTIONS[] = {{A, D},  {B, C},  {C, B},   {D, A},   {-D, A},  {-C, B},
                                               {-B, C}, {-A, D}, {-A, -D}, {-B, -C}, {-C, -B}, {-D, -A},
                                               {D, -A}, {C, -B}, {B, -C},  {A, -D}};
    corner = (corner ^ (corner >> 15)) * 0x2c1b3c6d;
    corner = (corner ^ (corner >> 13)) * 0x297a2d39;
    const Direction& direction = DIRECTIONS[corner >> 28];
    return direction.x * x + direction.y * y;
}

double fade(double t) { return t * t * t * (t * (t * 6 - 15) + 10); }

/// The height at (x, y) within the cell between two columns and two rows of corners.
double height(double x, double y, std::uint32_t left, std::uint32_t right, std::uint32_t top,
              std::uint32_t bottom) {
    double across = fade(x);
    double above = math::lerp(slope(left + top, x, y), slope(right + top, x - 1, y), across);
    double below = math::lerp(slope(left + bottom, x, y - 1), slope(right + bottom, x - 1, y - 1), across);
    return math::lerp(above, below, fade(y));
}

std::int64_t whole_below(double v) {
    auto whole = static_cast<std::int64_t>(v);
    return whole - (v < static_cast<double>(whole));
}

/// Adds up the octaves; `layer(scale, seed)` gives one.
template <class Layer>
double sum(const Noise& noise, Layer layer) {
    double total = 0, most = 0, amplitude = 1, scale = 1;
    auto seed = static_cast<std::uint32_t>(hash::mix(static_cast<std::uint64_t>(noise.seed)));
    for (int octave = 0; octave < noise.octaves; ++octave) {
        total += amplitude * layer(scale, seed);
        most += amplitude;
        amplitude *= noise.gain;
        scale *= noise.lacunarity;
        seed += 0x632be5ab;
    }
    return most > 0 ? total / most : 0;
}

}  // namespace

double Noise::at(double x, double y) const {
    return sum(*this, [=, this](double scale, std::uint32_t layer_seed) {
        double u = x * frequency * scale, v = y * frequency * scale;
        std::int64_t column = whole_below(u), row = whole_below(v);
        auto left = static_cast<std::uint32_t>(column) * COLUMN + layer_seed;
        auto top = static_cast<std::uint32_t>(row) * ROW;
        return height(u - static_cast<double>(column), v - static_cast<double>(row), left, left + COLUMN, top,
                      top + ROW);
    });
}

double Noise::tiled(double x, double y, double size) const {
    return sum(*this, [=, this](double scale, std::uint32_t layer_seed) {
        auto cells = math::to_int<std::int64_t>(math::round(size * frequency * scale));
        if (cells < 1) cells = 1;
        double u = x / size * static_cast<double>(cells), v = y / size * static_cast<double>(cells);
        std::int64_t column = whole_below(u), row = whole_below(v);
        auto corner = [cells](std::int64_t at) { return static_cast<std::uint32_t>(math::mod(at, cells)); };
        return height(u - static_cast<double>(column), v - static_cast<double>(row),
                      corner(column) * COLUMN + layer_seed, corner(column + 1) * COLUMN + layer_seed,
                      corner(row) * ROW, corner(row + 1) * ROW);
    });
}
