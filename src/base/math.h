#pragma once

#include <cmath>
#include <concepts>
#include <cstdint>
#include <limits>
#include <type_traits>

/// Arithmetic that gives the same bits with every compiler and on every processor. Rules that client and
/// server both run use these functions where the standard library's differ: `sin`, `cos`, `atan2`, `exp`,
/// `log` and `pow`. `std::sqrt`, `std::floor`, `std::ceil` and `std::abs` are exact everywhere and fine as
/// they are.
namespace math {

inline constexpr double PI = 3.141592653589793;
inline constexpr double TAU = 2 * PI;

double sin(double angle);
double cos(double angle);
struct SinCos {
    double sin, cos;
};
/// Both at once, the same to the last bit, in the time of one.
SinCos sin_cos(double angle);
/// The angle of the direction (x, y), from -PI to PI.
double atan2(double y, double x);
double exp(double v);
double log(double v);
double pow(double base, double exponent);

constexpr double to_radians(double degrees) { return degrees * (PI / 180); }
constexpr double to_degrees(double radians) { return radians * (180 / PI); }

constexpr double lerp(double a, double b, double t) { return a + (b - a) * t; }

/// Keeps `v` between `lo` and `hi`; where these contradict each other, `lo` wins.
template <class T>
constexpr T clamp(T v, std::type_identity_t<T> lo, std::type_identity_t<T> hi) {
    T below = hi < v ? hi : v;
    return below < lo ? lo : below;
}

/// Drops the fraction. What does not fit becomes the nearest value that does, and NaN becomes 0.
template <std::integral T = int>
constexpr T to_int(double v) {
    using Limits = std::numeric_limits<T>;
    // The greatest value of a 64-bit type is no double, but the power of two above it is.
    constexpr double END = 2.0 * (Limits::max() / 2 + 1);
    if (v >= END) return Limits::max();
    if (v <= static_cast<double>(Limits::min())) return Limits::min();
    return v == v ? static_cast<T>(v) : T{0};
}

/// The nearest whole number, halves away from zero; never a negative zero.
constexpr double round(double v) {
    constexpr double WHOLE_FROM = 4503599627370496.0;  // 2^52: no fractions beyond
    if (!(v > -WHOLE_FROM && v < WHOLE_FROM)) return v;
    auto whole = static_cast<double>(static_cast<std::int64_t>(v));
    double rest = v - whole;
    if (rest >= 0.5) return whole + 1;
    if (rest <= -0.5) return whole - 1;
    return whole;
}

/// The next whole number. A product that lies above one only because its factors have no exact binary form,
/// as 1000 * 1.3 * 1.3 does, is taken for that number.
inline double round_up(double v) { return std::ceil(v - 1e-6); }
/// The whole number before, with the same care: 700 * 1.15 is 805.
inline double round_down(double v) { return std::floor(v + 1e-6); }

/// The remainder in [0, divisor), also for a negative value; the divisor is positive.
inline double mod(double v, double divisor) {
    if (v >= 0 && v < divisor) return v;
    double rest = std::fmod(v, divisor);
    if (rest < 0) rest += divisor;
    // A tiny negative rest has become the divisor itself, and an exact one may be a negative zero.
    return rest == divisor || rest == 0 ? 0 : rest;
}

template <std::signed_integral T>
constexpr T mod(T v, T divisor) {
    T rest = v % divisor;
    return rest < 0 ? rest + divisor : rest;
}

}  // namespace math
