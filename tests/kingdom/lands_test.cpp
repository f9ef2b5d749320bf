/*
 * Checks that land names and tints agree with the terrain they belong to, and that the picture of
 * the biomes comes out the same however its work is divided.
 */
#include "kingdom/lands.h"

#include <gtest/gtest.h>

#include "content/world.h"
#include "kingdom/kingdom.h"
#include "tests/kingdom/tables.h"

namespace {

TEST(Lands, have_their_names_where_the_labels_stand) {
    const Kingdom kingdom(9, 240, 2);
    const auto labels = lands::land_names(240);
    EXPECT_EQ(labels.size(), 2 * data().world.rings.sectors.size() + 1);
    // Labels give their place as a fraction of the side, so 0.5 means cell 120 here.
    for (const auto& label : labels) EXPECT_EQ(lands::land_of(kingdom.terrain(), label.at * 240), label.name);
    EXPECT_EQ(lands::land_of(kingdom.terrain(), kingdom.center()), data().world.rings.land0);
}

TEST(BiomeMask, is_the_same_in_one_go_and_in_slices) {
    const Kingdom kingdom(9, 240, 2);
    BiomeMask at_once(kingdom.terrain(), kingdom.seed()), sliced(kingdom.terrain(), kingdom.seed());
    const Picture* whole = at_once.work(1e9);
    ASSERT_TRUE(whole);
    EXPECT_EQ(whole->width(), 120);
    // With a budget of 0 a call still does one slice and returns null until the picture is done.
    // The count starts at 1 for the call that ends the loop, which gives 60 + 60 = 120.
    int slices = 1;
    while (!sliced.work(0)) ++slices;
    EXPECT_EQ(slices, 60 + 4 * 15) << "a row or a strip of eight lines each";
    EXPECT_EQ(*sliced.work(0), *whole);

    // Far from all borders the tints are as the tables have them.
    for (const Vec2 p : {Vec2{120, 20}, Vec2{20, 120}, Vec2{120, 220}})
        EXPECT_EQ(whole->at(static_cast<int>(p.x / 2), static_cast<int>(p.y / 2)),
                  lands::biome_tint(kingdom.terrain(), p));
}

}  // namespace
