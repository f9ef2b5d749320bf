#include "engine/pictures.h"

#include "tests/engine/stage.h"

using pictures::Filter;

TEST(Pictures, are_resized) {
    const Picture four = quarters();
    const Picture nearest = pictures::resized(four, 8, 2, Filter::NEAREST);
    EXPECT_EQ(nearest.at(3, 0), RED.pixel());
    EXPECT_EQ(nearest.at(4, 0), GREEN.pixel());
    EXPECT_EQ(nearest.at(7, 1), WHITE.pixel());

    const Picture linear = pictures::resized(four, 8, 4, Filter::BILINEAR);
    EXPECT_TRUE(near(linear.at(3, 0), {191, 64, 0, 255}));
    EXPECT_EQ(linear.at(0, 0), RED.pixel());

    const Picture cubic = pictures::resized(four, 8, 4, Filter::CUBIC);
    EXPECT_TRUE(near(cubic.at(3, 0), {204, 51, 0, 255}, 8));
    EXPECT_EQ(cubic.at(0, 0), RED.pixel());

    Picture edge(2, 1, RED.pixel());
    edge.at(1, 0) = {};
    EXPECT_TRUE(near(pictures::resized(edge, 4, 1).at(1, 0), {255, 0, 0, 191})) << "no dark fringe";
}

TEST(Pictures, of_gradients) {
    const pictures::Gradient soft{{0, WHITE}, {0.5, {1, 1, 1, 0.5F}}, {1, {1, 1, 1, 0}}};
    const Picture round = pictures::radial(64, 64, soft);
    EXPECT_EQ(round.at(0, 0), (Pixel{255, 255, 255, 0}));
    EXPECT_TRUE(near(round.at(47, 32), {255, 255, 255, 131}));
    const Picture down = pictures::linear(4, 128, {{0, RED}, {0.5, GREEN}, {1, GREEN}});
    EXPECT_TRUE(near(down.at(2, 32), {126, 129, 0, 255}));
    EXPECT_EQ(down.at(0, 100), GREEN.pixel());
}

TEST(Pictures, of_noise_tile) {
    const Picture noise = pictures::noise(64, {.seed = 7, .frequency = 0.05}, {{0, BLACK}, {1, WHITE}});
    int lightest = 0, darkest = 255, largest_step = 0;
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            const int here = noise.at(x, y).r;
            lightest = std::max(lightest, here);
            darkest = std::min(darkest, here);
            largest_step = std::max({largest_step, std::abs(here - noise.at((x + 1) % 64, y).r),
                                     std::abs(here - noise.at(x, (y + 1) % 64).r)});
        }
    EXPECT_EQ(darkest, 0);
    EXPECT_EQ(lightest, 255);
    EXPECT_LT(largest_step, 40) << "also across its edges";
}
