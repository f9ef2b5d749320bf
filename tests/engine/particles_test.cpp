#include "engine/particles.h"

#include "engine/frames.h"
#include "tests/engine/stage.h"

namespace {

/// Until the next whole second, at which every particle begins a life.
void pass_to_whole_second() { frames::pass(std::floor(frames::now()) + 1 - frames::now()); }

/// Four at a time, each alive for a second, upward from (100, 300).
ParticleLook sparks() {
    return {.texture = Texture(Picture(4, 4, WHITE.pixel())),
            .amount = 4,
            .speed = {100, 100},
            .colours = {{0, RED}, {1, GREEN}}};
}

/// How red each particle is, from the lowest upwards.
std::vector<int> seen(int apart = 25) {
    const Picture picture = stage().picture();
    std::vector<int> red;
    for (int y = 300; y > 200; y -= apart) red.push_back(picture.at(100, y).r);
    return red;
}

}  // namespace

TEST(Particles, fly_and_change_their_colour_one_after_another) {
    Item layer = stage().add_layer(1);
    pass_to_whole_second();
    ParticleLook look = sparks();
    look.prewarm = 1;
    const Particles risen(layer, look, {100, 300});
    EXPECT_EQ(seen(), (std::vector{255, 191, 128, 64}));
    frames::pass(0.125);
    EXPECT_EQ(seen(), (std::vector{0, 0, 0, 0})) << "all have moved on";
    frames::pass(0.125);
    EXPECT_EQ(seen(), (std::vector{255, 191, 128, 64}));
    stage().draw(0);
    EXPECT_EQ(stage().cost().draw_calls, 1);
}

TEST(Particles, come_and_go_with_their_source) {
    Item layer = stage().add_layer(1);
    pass_to_whole_second();
    Particles source(layer, sparks(), {100, 300});
    EXPECT_EQ(seen(), (std::vector{255, 0, 0, 0})) << "nothing was there before";
    frames::pass(0.5);
    EXPECT_EQ(seen(), (std::vector{255, 191, 128, 0}));

    source.set_emitting(false);
    frames::pass(0.25);
    EXPECT_EQ(seen(), (std::vector{0, 191, 128, 64})) << "those in the air fly on";
    frames::pass(1);
    frames::pass(0.1);
    EXPECT_EQ(seen(), (std::vector{0, 0, 0, 0}));
    stage().draw(0);
    frames::pass(0.1);
    EXPECT_FALSE(stage().draw(0)) << "an empty chimney costs nothing";

    source.set_emitting(true);
    frames::pass(0.5);
    EXPECT_TRUE(stage().draw(0));
}

TEST(Particles, spread_fall_and_grow_within_their_limits) {
    ParticleLook look = sparks();
    look.amount = 200;
    look.prewarm = 1;
    look.spread = 0.5;
    look.gravity = {60, 0};
    look.growth = {1, 2};
    look.colours = {{0, WHITE}};
    Item layer = stage().add_layer(1);
    const Particles source(layer, look, {100, 300});
    const Picture picture = stage().picture();
    double left = 1600, right = 0, top = 900, bottom = 0;
    for (int y = 0; y < picture.height(); ++y)
        for (int x = 0; x < picture.width(); ++x) {
            if (picture.at(x, y).r == 0) continue;
            left = std::min<double>(left, x), right = std::max<double>(right, x);
            top = std::min<double>(top, y), bottom = std::max<double>(bottom, y);
        }
    // Around its middle a particle reaches 2 pixels at first, and 4 in the end.
    EXPECT_NEAR(top, 300 - 100 - 4, 4);
    EXPECT_NEAR(bottom, 300 + 2, 2);
    EXPECT_LE(right, 100 + 100 * std::sin(0.5) + 30 + 4);
    EXPECT_GE(right, 160);
    EXPECT_NEAR(left, 100 - 20, 6) << "the wind turns those around that fly to the left";
}
