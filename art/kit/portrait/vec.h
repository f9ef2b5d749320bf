#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

/// A point, a direction or a colour of light. In a portrait x runs to the right, y up and z towards the
/// viewer; 1 is a decimetre, the breadth of a hand.
struct Vec {
    float x = 0, y = 0, z = 0;

    constexpr Vec operator+(Vec o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec operator-(Vec o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec operator*(Vec o) const { return {x * o.x, y * o.y, z * o.z}; }
    constexpr Vec operator*(float k) const { return {x * k, y * k, z * k}; }
    constexpr Vec operator/(Vec o) const { return {x / o.x, y / o.y, z / o.z}; }
    constexpr Vec operator/(float k) const { return *this * (1 / k); }
    constexpr Vec operator-() const { return {-x, -y, -z}; }
    constexpr Vec& operator+=(Vec o) { return *this = *this + o; }
    constexpr Vec& operator*=(float k) { return *this = *this * k; }

    constexpr float sum() const { return x + y + z; }
    constexpr float most() const { return std::max({x, y, z}); }
};

constexpr Vec operator*(float k, Vec v) { return v * k; }
constexpr float dot(Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vec cross(Vec a, Vec b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float length(Vec a) { return std::sqrt(dot(a, a)); }
inline Vec unit(Vec a) { return a * (1 / std::max(length(a), 1e-12F)); }
constexpr Vec least(Vec a, Vec b) { return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)}; }
constexpr Vec largest(Vec a, Vec b) { return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)}; }

constexpr float clamp(float v, float low = 0, float high = 1) { return std::min(std::max(v, low), high); }
constexpr float mix(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vec mix(Vec a, Vec b, float t) { return a + (b - a) * t; }
/// Rises softly from 0 to 1 while v goes from low to high (or falls, where low is the larger one).
constexpr float ramp(float low, float high, float v) {
    v = clamp((v - low) / (high - low));
    return v * v * (3 - 2 * v);
}
/// A soft spot: 1 at the place itself, about a third at the distance of its size.
inline float spot(Vec p, Vec at, float size) { return std::exp(-dot(p - at, p - at) / (size * size)); }
/// The other half of the face lies where x is positive, too.
inline Vec folded(Vec p) { return {std::abs(p.x), p.y, p.z}; }

/// The light of a colour as one writes it for a screen, like 0xd9a066.
inline Vec colour(int hex) {
    const auto light = [](int part) { return std::pow(static_cast<float>(part) / 255, 2.2F); };
    return {light(hex >> 16 & 255), light(hex >> 8 & 255), light(hex & 255)};
}

/// Numbers between 0 and 1, always the same ones for the same seed.
class Dice {
  public:
    explicit Dice(std::uint32_t seed) : state_(seed * 747796405U + 2891336453U) {}

    float roll() {
        state_ = state_ * 747796405U + 2891336453U;
        const std::uint32_t word = ((state_ >> ((state_ >> 28U) + 4U)) ^ state_) * 277803737U;
        return static_cast<float>((word >> 22U ^ word) >> 8U) * (1.0F / 16777216);
    }
    float roll(float low, float high) { return low + (high - low) * roll(); }

  private:
    std::uint32_t state_;
};

/// Soft noise between 0 and 1 with spots about 1 wide.
float noise(Vec p);
/// The same with finer and finer detail.
float rough(Vec p);

/// How something is turned and where it stands. Degrees: nod down, turn to the right of the picture, lean.
class Pose {
  public:
    Pose() = default;
    Pose(Vec place, float nod, float turn, float lean);

    Vec out(Vec p) const { return place_ + x_ * p.x + y_ * p.y + z_ * p.z; }
    Vec out_direction(Vec d) const { return x_ * d.x + y_ * d.y + z_ * d.z; }
    Vec in(Vec p) const { return in_direction(p - place_); }
    Vec in_direction(Vec d) const { return {dot(x_, d), dot(y_, d), dot(z_, d)}; }

  private:
    Vec place_, x_{1, 0, 0}, y_{0, 1, 0}, z_{0, 0, 1};
};
