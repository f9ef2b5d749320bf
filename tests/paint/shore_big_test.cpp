#include <gtest/gtest.h>

#include "paint/shore.h"
#include "tests/kingdom/tables.h"

namespace {

constexpr int FINE = paint::Land::FINE;

/// Where the water of a kingdom's rivers is at least half a cell broad, for each sample.
paint::Grid<char> painted_water(const Kingdom& kingdom) {
    constexpr int TILE = 40, AROUND = 2;
    constexpr float DEEP = -0.25f;
    const paint::World world(kingdom);
    const int side = kingdom.size() * FINE;
    paint::Grid<char> water(side, side);
    for (int top = 0; top < kingdom.size(); top += TILE)
        for (int left = 0; left < kingdom.size(); left += TILE) {
            const Vec2 middle{left + TILE / 2.0, top + TILE / 2.0};
            if (world.rivers.river_dist(middle, TILE) >= TILE) continue;
            const paint::Shores shores(world, left - AROUND, top - AROUND, TILE + 2 * AROUND);
            for (int y = 0; y < TILE * FINE; ++y)
                for (int x = 0; x < TILE * FINE; ++x)
                    water.at(left * FINE + x, top * FINE + y) =
                        shores.edges.at(x + AROUND * FINE, y + AROUND * FINE) < DEEP;
        }
    return water;
}

/// Takes the water that hangs together with that at a place.
void drain(paint::Grid<char>& water, int x, int y) {
    std::vector<std::pair<int, int>> todo{{x, y}};
    while (!todo.empty()) {
        const auto [u, v] = todo.back();
        todo.pop_back();
        if (u < 0 || v < 0 || u >= water.width || v >= water.height || !std::exchange(water.at(u, v), 0))
            continue;
        todo.insert(todo.end(), {{u - 1, v}, {u + 1, v}, {u, v - 1}, {u, v + 1}});
    }
}

// All rivers of a kingdom flow into each other. Who sees land between two pieces would try to cross there.
TEST(Shores, rivers_are_one_water) {
    for (const auto& [seed, side] : {std::pair(42, 1200), {7, 1200}, {4217, 1200}, {4242, 240}}) {
        const Kingdom kingdom(seed, side, 2);
        paint::Grid<char> water = painted_water(kingdom);
        const auto all = std::ranges::count(water.cells, 1);
        const auto first = std::ranges::find(water.cells, 1) - water.cells.begin();
        drain(water, static_cast<int>(first) % water.width, static_cast<int>(first) / water.width);
        EXPECT_GT(all, 80 * side) << seed;
        EXPECT_LT(std::ranges::count(water.cells, 1), all / 300)
            << "but for some pools beside them, seed " << seed;
    }
}

}  // namespace
