/*
 * Runs each group of functions over fixed arguments, folds the bits of all results into one number
 * and compares it with a stored one. Each group starts with a new Digest, so a failure points to
 * its group. Random and the math functions may also feed other groups, so one change can alter
 * several digests.
 */
#include <gtest/gtest.h>

#include <bit>
#include <string>

#include "base/geometry.h"
#include "base/hash.h"
#include "base/math.h"
#include "base/noise.h"
#include "base/random.h"

namespace {

class Digest {
  public:
    // The bits are joined, not the value, so a difference in the last place or between 0 and -0
    // counts. Integers and truth values become doubles first. The order of the calls is part of
    // the result.
    void add(double v) { sum_ = hash::join(sum_, std::bit_cast<std::uint64_t>(v)); }
    void add(Vec2 v) {
        add(v.x);
        add(v.y);
    }
    std::uint64_t sum() const { return sum_; }

  private:
    std::uint64_t sum_ = 1;
};

// Client and server reach the same numbers only while every compiler, build type and processor gives these
// digests. A deliberate change of a function changes its digest here, and with it terrains and fights that
// players know.
void expect_digest(std::uint64_t expected, const char* what, void (*add_all)(Digest&)) {
    // add_all is a plain function pointer, so the lambdas passed here cannot capture anything and
    // depend only on what they set up themselves.
    Digest digest;
    add_all(digest);
    EXPECT_EQ(digest.sum(), expected) << what << " is 0x" << std::hex << digest.sum();
}

TEST(SameNumbers, on_every_machine) {
    expect_digest(0xc8ea78c8548476c0, "angles", [](Digest& digest) {
        for (int i = -20000; i < 20000; ++i) {
            digest.add(math::sin(i * 0.0137));
            digest.add(math::cos(i * 1234.567));
            // x turns negative from i = 6667 on, which takes the angle past pi / 2.
            digest.add(math::atan2(i * 0.37, 20000 - i * 3));
        }
    });
    expect_digest(0xdb93250f7cdcb2f5, "powers", [](Digest& digest) {
        for (int i = 1; i < 20000; ++i) {
            // Exponents run from about -700 to 700, within what a double can hold.
            digest.add(math::exp(i * 0.07 - 700));
            digest.add(math::log(i * 0.013));
            // The exponent falls from 2.7 to about -3.3 and passes zero at i = 9000.
            digest.add(math::pow(i * 0.11, 2.7 - i * 0.0003));
        }
    });
    expect_digest(0x545470582c3139ae, "whole numbers", [](Digest& digest) {
        for (int i = -20000; i < 20000; ++i) {
            digest.add(math::round(i * 0.25));
            digest.add(math::mod(i * 1.7, 360.0));
            // From i = 17395 on the product exceeds the largest int, so the limits are part of the
            // digest too.
            digest.add(math::to_int(i * 123456.789));
        }
    });
    expect_digest(0x418ce6a60bca2023, "draws", [](Digest& digest) {
        for (int seed = -500; seed < 500; ++seed) {
            Random random(seed);
            for (int i = 1; i < 20; ++i) {
                digest.add(random.bits());
                digest.add(random.real(-1, 3));
                // The upper end reaches 19 * 19 * 1000000 = 361000000, which still fits an int.
                digest.add(random.whole(-i, i * i * 1000000));
                digest.add(random.chance(0.3));
            }
        }
    });
    expect_digest(0x7eadc5be1ef37470, "hashes", [](Digest& digest) {
        for (int i = -10000; i < 10000; ++i) {
            digest.add(hash_of(i, 7));
            digest.add(hash_of(i * 0.3, "march"));
            digest.add(hash_of("o" + std::to_string(i), i));
        }
    });
    expect_digest(0xda357be6d78bb5b8, "noise", [](Digest& digest) {
        Noise noise{.seed = 42, .frequency = 0.035, .octaves = 3};
        for (int i = 0; i < 20000; ++i) {
            digest.add(noise.at(i * 0.77 - 5000, i * 0.31));
            digest.add(noise.tiled(i * 0.77, i * 0.31, 256));
        }
    });
    expect_digest(0x26efda3010710889, "geometry", [](Digest& digest) {
        Random random(9);
        auto point = [&random] {
            // x is always drawn before y; another order would give other points and another
            // digest.
            double x = random.real(0, 1200);
            double y = random.real(0, 1200);
            return Vec2{x, y};
        };
        for (int i = 0; i < 10000; ++i) {
            Vec2 a = point(), b = point();
            Vec2 c = point(), d = point();
            const Vec2 polygon[] = {a, b, c, d};
            // Segments that do not cross add a default Vec2, so each round feeds in the same
            // number of values.
            digest.add(geometry::crossing(a, b, c, d).value_or(Vec2{}));
            digest.add(geometry::nearest_on_segment(a, b, c));
            digest.add(geometry::segment_distance(d, b, c));
            digest.add(geometry::turn_degrees(a, b, c));
            digest.add(geometry::point_along(polygon, geometry::length(polygon) * 0.4));
            // The point is the middle of the square from which the corners are drawn, so both
            // answers can occur.
            digest.add(geometry::inside(polygon, {600, 600}));
            digest.add((b - a).normalised().rotated(c.angle()));
        }
    });
}

}  // namespace
