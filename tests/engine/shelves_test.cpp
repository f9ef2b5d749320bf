#include "engine/drawing/shelves.h"

#include <gtest/gtest.h>

#include <random>

TEST(Shelves, places_never_overlap_and_come_back) {
    constexpr int SIDE = 256;
    Shelves shelves(SIDE);
    std::vector<Shelves::Place> taken;
    std::vector<int> used(SIDE * SIDE);
    std::mt19937 random(5);
    const auto mark = [&](const Shelves::Place& place, int by) {
        for (int y = place.y; y < place.y + place.height; ++y)
            for (int x = place.x; x < place.x + place.width; ++x) {
                int& users = used.at(static_cast<std::size_t>(y * SIDE + x));
                users += by;
                ASSERT_LE(users, 1);
            }
    };
    for (int i = 0; i < 3000; ++i) {
        if (taken.size() > 40 || (i % 3 == 0 && !taken.empty())) {
            const std::size_t which = random() % taken.size();
            mark(taken[which], -1);
            shelves.give_back(taken[which]);
            taken.erase(taken.begin() + static_cast<std::ptrdiff_t>(which));
        } else if (const auto place = shelves.take(1 + static_cast<int>(random() % 50),
                                                   1 + static_cast<int>(random() % 40))) {
            mark(*place, 1);
            taken.push_back(*place);
        }
    }
    EXPECT_GT(taken.size(), 20U);
    for (const auto& place : taken) shelves.give_back(place);
    EXPECT_TRUE(shelves.empty());
    EXPECT_TRUE(shelves.take(SIDE, SIDE));
    EXPECT_FALSE(shelves.take(1, 1));
}
