/*
 * Holds the math functions against the standard library or against exact values. Random arguments
 * from a fixed seed cover the ordinary range with a relative tolerance, while tables cover zeros,
 * infinities, rounding ties and the limits of whole types. Results that a double can hold exactly
 * are compared without tolerance.
 */
#include "base/math.h"

#include <gtest/gtest.h>

#include <numbers>

#include "base/random.h"

namespace {

constexpr double INFINITE = std::numeric_limits<double>::infinity();
constexpr double NOT_A_NUMBER = std::numeric_limits<double>::quiet_NaN();

// The standard functions are within a bit or two of the truth on every machine, though not on the same side.
void expect_close(double value, double truth, double at) {
    // The tolerance is relative, about four and a half steps of a double at 1: a truth of 2 allows
    // 2e-15. A truth of 0 allows nothing.
    EXPECT_NEAR(value, truth, std::abs(truth) * 1e-15) << "at " << at;
}

TEST(Math, agrees_with_the_standard_functions) {
    Random random(1);
    for (int i = 0; i < 20000; ++i) {
        double small = random.real(-10, 10);
        double wide = std::exp(random.real(-20, 20));  // from 2e-9 to 5e8
        double exponent = random.real(-5, 5);
        expect_close(math::sin(small), std::sin(small), small);
        expect_close(math::cos(small), std::cos(small), small);
        expect_close(math::sin(wide), std::sin(wide), wide);
        expect_close(math::cos(wide), std::cos(wide), wide);
        const auto [sin, cos] = math::sin_cos(wide);
        EXPECT_EQ(sin, math::sin(wide));
        EXPECT_EQ(cos, math::cos(wide));
        expect_close(math::atan2(small, exponent), std::atan2(small, exponent), small / exponent);
        // With x at -1 the angle runs from just below pi for tiny y down to nearly pi / 2 for huge
        // y.
        expect_close(math::atan2(wide, -1), std::atan2(wide, -1), wide);
        // Arguments reach ±700, just inside the range where the result neither overflows (above
        // about 709) nor loses digits as a subnormal.
        expect_close(math::exp(small * 70), std::exp(small * 70), small * 70);
        expect_close(math::log(wide), std::log(wide), wide);
        expect_close(math::pow(wide, exponent), std::pow(wide, exponent), wide);
    }
}

TEST(Math, power_is_exact_where_the_result_is_whole) {
    constexpr double EXACT_BELOW = 9007199254740992.0;  // 2^53
    for (int base = 2; base <= 1000; ++base) {
        double product = 1;
        // The product is exact as long as it stays below 2^53, so it can serve as the truth. Base
        // 10 is checked up to 10^15; 10^16 ends the loop.
        for (int exponent = 0; product < EXACT_BELOW; ++exponent, product *= base) {
            ASSERT_EQ(math::pow(base, exponent), product) << base << "^" << exponent;
        }
        ASSERT_EQ(math::pow(base * base, 0.5), base);
        ASSERT_EQ(math::pow(base, 1), base);
    }
    EXPECT_EQ(math::pow(1.1, 1), 1.1);
    EXPECT_EQ(math::pow(2, -3), 0.125);
}

TEST(Math, powers_keep_their_order) {
    // Starts below the first value, 1.0001^0 = 1. Later neighbours differ by only about 1.4e-5 of
    // their size, so a small step backwards in the function would show.
    double last = 0;
    for (int level = 0; level < 5000; ++level) {
        double value = math::pow(1.0001, level / 7.0);
        EXPECT_GT(value, last);
        last = value;
    }
}

// Zeros, infinities, negative bases and angles on the axes are as the standard has them.
TEST(Math, special_points) {
    const double values[] = {0.0, -0.0, 1,     -1,     2,        -2,        3,
                             0.5, -0.5, 1e300, 5e-324, INFINITE, -INFINITE, NOT_A_NUMBER};
    // Equality comes first because inf / inf and 0 / 0 are NaN and would fail the ratio. Two NaNs
    // count as the same, and so do 0 and -0.
    auto same = [](double a, double b) {
        return a == b || (a != a && b != b) || std::abs(a / b - 1) < 1e-15;
    };
    for (double a : values) {
        EXPECT_TRUE(same(math::exp(a), std::exp(a))) << a;
        EXPECT_TRUE(same(math::log(a), std::log(a))) << a;
        for (double b : values) {
            EXPECT_TRUE(same(math::pow(a, b), std::pow(a, b))) << a << "^" << b << " = " << math::pow(a, b);
            double angle = math::atan2(a, b), truth = std::atan2(a, b);
            EXPECT_TRUE(same(angle, truth)) << a << ", " << b << ": " << angle;
            // The sign needs its own check, since same() takes -0 for 0. NaN is left out, as its
            // sign means nothing.
            EXPECT_TRUE(angle != angle || std::signbit(angle) == std::signbit(truth)) << a << ", " << b;
        }
    }
    EXPECT_EQ(math::sin(0), 0);
    EXPECT_EQ(math::cos(0), 1);
    EXPECT_EQ(math::sin(math::PI / 2), 1);
    EXPECT_LE(std::abs(math::sin(1e300)), 1);
    EXPECT_TRUE(std::isnan(math::sin(INFINITE)));
}

TEST(Math, rounds_halves_away_from_zero) {
    // 0.49999999999999994 is the largest double below 0.5; adding 0.5 and cutting off would give
    // 1. At 4503599627370497, which is 2^52 + 1, doubles are whole, and adding 0.5 would round up
    // to the next even number.
    const std::pair<double, double> cases[] = {{0.5, 1},
                                               {-0.5, -1},
                                               {2.5, 3},
                                               {-2.5, -3},
                                               {0.49999999999999994, 0},
                                               {-0.2, 0},
                                               {1e300, 1e300},
                                               {4503599627370497.0, 4503599627370497.0},
                                               {4503599627370495.5, 4503599627370496.0}};
    for (auto [value, rounded] : cases) EXPECT_EQ(math::round(value), rounded) << value;
    // EXPECT_EQ cannot tell -0 from 0.
    EXPECT_FALSE(std::signbit(math::round(-0.2)));
}

TEST(Math, remainder_is_never_negative) {
    EXPECT_EQ(math::mod(-1, 360), 359);
    EXPECT_EQ(math::mod(-720, 360), 0);
    EXPECT_EQ(math::mod(-0.5, 360.0), 359.5);
    EXPECT_EQ(math::mod(725.25, 360.0), 5.25);
    EXPECT_EQ(math::mod(360.0, 360.0), 0);
    // Adding 360 to -1e-20 rounds to 360 itself, which is outside the range, so the answer has to
    // be 0.
    EXPECT_EQ(math::mod(-1e-20, 360.0), 0);
    EXPECT_FALSE(std::signbit(math::mod(-360.0, 360.0)));
}

TEST(Math, whole_numbers_stay_in_range) {
    EXPECT_EQ(math::to_int(-2.9), -2);
    // Values beyond the type end at its nearest limit, where a plain cast would be undefined.
    EXPECT_EQ(math::to_int(1e10), std::numeric_limits<int>::max());
    EXPECT_EQ(math::to_int(-INFINITE), std::numeric_limits<int>::min());
    EXPECT_EQ(math::to_int(NOT_A_NUMBER), 0);
    EXPECT_EQ(math::to_int<std::int64_t>(1e10), 10000000000);
    EXPECT_EQ(math::to_int<std::int64_t>(1e19), std::numeric_limits<std::int64_t>::max());
    EXPECT_EQ(math::to_int<std::uint8_t>(-3), 0);
}

TEST(Math, lower_bound_wins) {
    // The bounds may be crossed: 7 between 4 and 1 is first lowered to 1, then raised to 4.
    EXPECT_EQ(math::clamp(5, 0, 3), 3);
    EXPECT_EQ(math::clamp(0.5, 2, 1), 2);
    EXPECT_EQ(math::clamp(7, 4, 1), 4);
}

}  // namespace
