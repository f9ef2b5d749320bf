/*
 * Sorts large numbers of draws into bins and measures with strayed() how far the bins are from
 * even. Apart from single draws it looks at pairs of successive draws, at generators with
 * neighbouring seeds, at ranges wider than half of 32 bits and at shuffles. Seeds are fixed, so a
 * failure repeats.
 */
#include "base/random.h"

#include <gtest/gtest.h>

#include <array>
#include <bit>
#include <cmath>
#include <limits>
#include <numeric>
#include <vector>

namespace {

// How far counts stray from an even spread, in standard deviations of what chance would do.
template <class Counts>
double strayed(const Counts& counts) {
    // This is the chi-squared statistic, less its mean and divided by its deviation. Counts of 60
    // and 40 expect 50 each: the sum is 2 + 2 = 4 with one degree of freedom, so the result is 3 /
    // sqrt(2), about 2.1.
    double total = std::accumulate(counts.begin(), counts.end(), 0.0);
    double expected = total / static_cast<double>(counts.size()), sum = 0;
    for (int count : counts) sum += (count - expected) * (count - expected) / expected;
    double freedom = static_cast<double>(counts.size()) - 1;
    return (sum - freedom) / std::sqrt(2 * freedom);
}

TEST(Random, draws_are_even) {
    Random random(7);
    std::array<int, 1000> reals{};
    std::array<int, 6> dice{};
    std::array<int, 4096> pairs{};
    std::size_t last = 0;
    for (int i = 0; i < 1000000; ++i) {
        // The index stays inside the array only because real() is below 1.
        ++reals[static_cast<int>(random.real() * 1000)];
        ++dice[random.whole(0, 5)];
        std::size_t low = random.bits() & 63;
        // Each pair of successive low six bits has its own bin, 64 * 64 in all, so a draw that
        // depends on the one before shows up.
        ++pairs[last * 64 + low];
        last = low;
    }
    EXPECT_LT(std::abs(strayed(reals)), 4);
    EXPECT_LT(std::abs(strayed(dice)), 4);
    EXPECT_LT(std::abs(strayed(pairs)), 4);
}

// Battles seed a generator for each second and take only a few draws of it.
TEST(Random, neighbouring_seeds_are_unrelated) {
    std::array<int, 1000> first{}, second{};
    std::array<int, 10000> neighbours{};
    double changed_bits = 0;
    constexpr int SEEDS = 1000000;
    std::size_t last = 0;
    for (int seed = 0; seed < SEEDS; ++seed) {
        Random random(seed);
        // Unrelated 32-bit values differ in half their bits, 16 on average.
        changed_bits += std::popcount(random.bits() ^ Random(seed + 1).bits());
        // The fresh generator gives a first draw; b is drawn after bits() has already been taken
        // from its own.
        double a = Random(seed).real(), b = random.real();
        ++first[static_cast<int>(a * 1000)];
        ++second[static_cast<int>(b * 1000)];
        auto now = static_cast<std::size_t>(a * 100);
        ++neighbours[last * 100 + now];
        last = now;
    }
    EXPECT_LT(std::abs(strayed(first)), 4);
    EXPECT_LT(std::abs(strayed(second)), 4);
    EXPECT_LT(std::abs(strayed(neighbours)), 4);
    EXPECT_NEAR(changed_bits / SEEDS, 16, 0.02);
}

TEST(Random, whole_includes_both_ends) {
    Random random(3);
    bool low = false, high = false;
    for (int i = 0; i < 100; ++i) {
        int value = random.whole(-2, 2);
        ASSERT_GE(value, -2);
        ASSERT_LE(value, 2);
        low |= value == -2;
        high |= value == 2;
    }
    EXPECT_TRUE(low && high);
    EXPECT_EQ(random.whole(5, 5), 5);
}

// Three quarters of all 32-bit values: where 2^32 draws are dealt out carelessly, a third of the results
// comes twice as often as the others.
TEST(Random, wide_ranges_are_even_too) {
    Random random(4);
    // The range holds 3 * 2^30 values, too many for an int, hence the 64-bit limits.
    constexpr std::int64_t MIN = std::numeric_limits<int>::min(), MAX = std::numeric_limits<int>::max() / 2;
    std::array<int, 3> parts{}, remainders{};
    for (int i = 0; i < 100000; ++i) {
        std::int64_t above = random.whole(MIN, MAX) - MIN;
        ASSERT_LE(above, MAX - MIN);
        // Taking the draw modulo the range would favour the lowest third. Scaling it down would
        // favour one remainder by 3 instead, so both are counted.
        ++parts[above * 3 / (MAX - MIN + 1)];
        ++remainders[above % 3];
    }
    EXPECT_LT(std::abs(strayed(parts)), 4);
    EXPECT_LT(std::abs(strayed(remainders)), 4);
    // Here the number of values is 2^32, which itself does not fit in 32 bits.
    EXPECT_NE(random.whole(std::numeric_limits<int>::min(), std::numeric_limits<int>::max()), 0);
}

TEST(Random, shuffle_gives_every_order_alike) {
    Random random(5);
    std::array<int, 64> orders{};
    for (int i = 0; i < 60000; ++i) {
        std::vector<int> list{0, 1, 2};
        random.shuffle(list);
        // The order is read as digits in base 4: 2, 1, 0 goes to bin 36.
        ++orders[list[0] * 16 + list[1] * 4 + list[2]];
    }
    std::vector<int> seen;
    for (int count : orders) {
        // Unreachable bins such as 0, 0, 0 would spoil the measure. The size check below makes
        // sure that no real order was dropped with them.
        if (count > 0) seen.push_back(count);
    }
    EXPECT_EQ(seen.size(), 6U);
    EXPECT_LT(std::abs(strayed(seen)), 4);
}

}  // namespace
