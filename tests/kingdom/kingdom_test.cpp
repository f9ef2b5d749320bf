/*
 * Checks the size, map version and fog that a kingdom settles on, then floods its land to see that
 * armies can get nearly everywhere. The flood starts from the water mask of all lines, so land cut
 * off by a river or ridge without a crossing shows up as a piece of its own.
 */
#include "kingdom/kingdom.h"

#include <gtest/gtest.h>

#include "content/world.h"
#include "tests/kingdom/tables.h"

namespace {

TEST(Kingdom, knows_its_side_and_fog) {
    EXPECT_EQ(Kingdom(1, 100, 1).size(), 240);
    EXPECT_EQ(Kingdom(1, 120, 1).size(), 120);
    EXPECT_EQ(Kingdom(1, 1200, 1).size(), 240) << "the old map has no larger one";
    EXPECT_EQ(Kingdom(1, 240, 0).map_v(), data().world.map_v_default);
    const Kingdom home(1, 1200, 2), war(1, Kingdom::WAR_SIZE, 1);
    EXPECT_EQ(home.center(), (Vec2{600, 600}));
    EXPECT_EQ(home.fog_chunk(), data().world.fog_chunk_big);
    EXPECT_EQ(war.fog_chunk(), data().world.fog_chunk);
    EXPECT_FALSE(war.terrain().is_ring());
    EXPECT_EQ(war.terrain().rivers().size(), 8u);
    EXPECT_EQ(war.terrain().ridges().size(), 16u);
}

/// The sizes of all pieces of land between which no bridge, pass or gate leads.
std::vector<int> pieces_of_land(const Kingdom& kingdom) {
    // Cells run from 0 to size on both axes, hence one more than the side.
    const int w = kingdom.size() + 1;
    std::vector<std::uint8_t> seen = water::water_mask(kingdom.terrain().lines(), w, w).solid;
    std::vector<int> pieces;
    for (int start = 0; start < w * w; ++start) {
        if (seen[start]) continue;
        std::vector<int> open{start};
        seen[start] = 1;
        // The list grows while it is walked, so it is read by index; push_back may move its
        // memory.
        for (std::size_t i = 0; i < open.size(); ++i) {
            const int x = open[i] % w, y = open[i] / w;
            // Without inside, a step left from x = 0 would land at the end of the row above, and
            // one up from y = 0 before the array.
            for (const auto& [to, inside] : {std::pair{open[i] - 1, x > 0},
                                             {open[i] + 1, x + 1 < w},
                                             {open[i] - w, y > 0},
                                             {open[i] + w, y + 1 < w}})
                if (inside && !std::exchange(seen[to], 1)) open.push_back(to);
        }
        pieces.push_back(static_cast<int>(open.size()));
    }
    // Reverse iterators put the largest first, so pieces[1] is the largest piece cut off from the
    // main land.
    std::sort(pieces.rbegin(), pieces.rend());
    return pieces;
}

TEST(Kingdom, lets_armies_reach_all_land) {
    for (const auto& [size, map_v] : {std::pair{120, 1}, {240, 1}, {240, 2}, {600, 2}})
        for (int seed = 0; seed < 6; ++seed) {
            const std::vector<int> pieces = pieces_of_land(Kingdom(seed, size, map_v));
            // Some cells may be lost where a ridge meets a river.
            constexpr int FEW = 6;
            EXPECT_TRUE(pieces.size() == 1 || pieces[1] <= FEW) << size << " " << map_v << " seed " << seed;
        }
}

}  // namespace
