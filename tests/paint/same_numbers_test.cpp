#include <gtest/gtest.h>

#include "base/hash.h"
#include "paint/chip.h"
#include "paint/ground.h"
#include "paint/scenery.h"
#include "tests/kingdom/tables.h"

namespace {

// Whoever paints a kingdom anew must get the same files, or everybody loads them again.
TEST(SameNumbers, paint_the_same_land_on_every_machine) {
    constexpr int SIDE = 12, PX = 24;
    const Kingdom kingdom(4217, 1200, 2);
    const paint::World world(kingdom);
    const paint::Sprites sprites(PX);
    paint::Ground ground(kingdom.size());
    std::uint64_t sum = 1;
    for (const auto& [x, y] : {std::pair(400, 774), {520, 286}, {880, 548}, {0, 404}}) {
        const paint::Land land(world, x, y, SIDE);
        paint::Tile tile(world, land, x, y, SIDE, PX);
        paint::paint_scenery(tile, sprites);
        ground.paint(land, x, y, SIDE);
        Picture picture(SIDE * PX, SIDE * PX);
        for (int j = 0; j < picture.height(); ++j)
            for (int i = 0; i < picture.width(); ++i) {
                const paint::Paint& p = tile.canvas.at(i, j);
                picture.at(i, j) = {paint::byte(p.c.r), paint::byte(p.c.g), paint::byte(p.c.b),
                                    paint::byte(p.a)};
            }
        sum = hash::add(sum, paint::for_chip(picture, ChipPicture::Kind::clear_blocks).bytes);
        const int k = paint::Ground::COLOURS;
        const Picture colours = ground.colours.part(x * k, y * k, SIDE * k, SIDE * k);
        sum = hash::add(sum, paint::for_chip(colours, ChipPicture::Kind::blocks).bytes);
    }
    EXPECT_EQ(sum, 0xf9c149a910ad63a1) << "0x" << std::hex << sum;
}

}  // namespace
