/*
 * Checks hash_of, which turns a list of numbers and texts into one 32-bit value. Values that
 * compare equal must hash alike whatever their type, the borders between list items must count,
 * and values close together must spread like random ones.
 */
#include "base/hash.h"

#include <gtest/gtest.h>

#include <limits>
#include <string>
#include <unordered_set>

namespace {

TEST(Hash, equal_numbers_are_alike_whatever_their_type) {
    EXPECT_EQ(hash_of(3, "a"), hash_of(3.0, std::string("a")));
    // 2 to the power of 52, which a double still holds exactly.
    EXPECT_EQ(hash_of(std::int64_t{1} << 52), hash_of(4503599627370496.0));
    EXPECT_EQ(hash_of(0.0), hash_of(-0.0));
    double not_a_number = std::numeric_limits<double>::quiet_NaN();
    EXPECT_EQ(hash_of(not_a_number), hash_of(-not_a_number));
}

TEST(Hash, different_lists_differ) {
    const std::uint32_t hashes[] = {
        hash_of(),           hash_of(0),        hash_of(0, 0),       hash_of(""),
        hash_of("", ""),     hash_of("0"),      hash_of(1, 2),       hash_of(2, 1),
        hash_of(0.5),        hash_of(-1),       hash_of("ab", "c"),  hash_of("a", "bc"),
        hash_of("a"),        hash_of("a\0", 1), hash_of("abcdefgh"), hash_of("abcdefgh", ""),
        hash_of("abcdefghi")};
    // One collision would make the set smaller than the array.
    EXPECT_EQ(std::unordered_set<std::uint32_t>(std::begin(hashes), std::end(hashes)).size(),
              std::size(hashes));
}

// Seeds, cells, seconds and ids lie close together; their hashes must collide no more often than chance has
// it.
TEST(Hash, scatters_neighbours) {
    constexpr int SIDE = 700;
    std::unordered_set<std::uint32_t> cells, ids;
    int low_bits[16] = {};
    for (int x = 0; x < SIDE; ++x) {
        for (int y = 0; y < SIDE; ++y) {
            cells.insert(hash_of(x, y));
            ids.insert(hash_of("k" + std::to_string(x * SIDE + y), 7));
            ++low_bits[hash_of(x, y) & 15];
        }
    }
    // 490 000 values form about 1.2e11 pairs, and each pair collides with a chance of 1 in 2 to
    // the power of 32, which gives the 28. Twice that is allowed.
    constexpr double COUNT = SIDE * SIDE, CHANCE = COUNT * COUNT / 2 / 4294967296.0;  // 28 pairs
    EXPECT_LT(COUNT - static_cast<double>(cells.size()), CHANCE * 2);
    EXPECT_LT(COUNT - static_cast<double>(ids.size()), CHANCE * 2);
    // Even spreading puts 30 625 in each of 16 buckets. Chance alone strays by about 170, so 800
    // leaves ample room.
    for (int count : low_bits) EXPECT_NEAR(count, COUNT / 16, 800);
}

}  // namespace
