/*
 * Checks the forest mask through its whole life: scoring and growing it, keeping ways open,
 * following painted cells, and sending it to a client. Most tests read one shared kingdom through
 * kingdom() and field(), and those that need another seed or change the state build their own.
 * Painted cells and received copies are both tied to a certain world, so much of the code here
 * tries inputs that differ from it in one respect.
 */
#include "kingdom/forest.h"

#include <gtest/gtest.h>

#include "base/base64.h"
#include "base/files.h"
#include "base/zip.h"
#include "content/world.h"
#include "kingdom/forest_taste.h"
#include "kingdom/geography.h"
#include "kingdom/kingdom.h"
#include "kingdom/painted_forest.h"
#include "tests/base/temporary_folder.h"
#include "tests/kingdom/tables.h"

namespace {

// Must be large enough for a forest to grow: a side of 240 gives none, and field() dereferences
// the pointer without a check.
constexpr int SIDE = 600;

// Built at the first call and then shared by the tests, so it is handed out as const.
const Kingdom& kingdom() {
    static const Kingdom made(5, SIDE, 2);
    return made;
}
const FieldMask& field() { return *kingdom().forest(); }

TEST(Forest, likes_ridges_and_seams) {
    const ForestTaste taste(data().world.rings.field);
    // The exact score depends on the weights in the loaded tables, so changing those changes this
    // number too.
    EXPECT_EQ(taste.score({.ridge = 5, .on_seam = true, .big = 0.5, .small = -0.25}), 2069);
    EXPECT_GT(taste.score({.wall = 1}), taste.score({.wall = 5}));
}

TEST(Forest, covers_the_share_of_the_tables) {
    EXPECT_NEAR(field().share, data().world.rings.field.share, 0.02);
    EXPECT_GT(field().count(FieldMask::ROCKS), 0);
    EXPECT_GT(field().count(FieldMask::SWAMP), 0);
    const Vec2 center = kingdom().center();
    // The rectangle starts as the single point at the centre and is then grown by 30.
    EXPECT_TRUE(field().rect_field(Rect::around(center, center).grown(30)))
        << "nothing grows around the throne";
}

TEST(Forest, leaves_a_way_to_all_open_land_and_over_all_bridges) {
    for (int seed = 0; seed < 3; ++seed) {
        const Kingdom other(seed, SIDE, 2);
        const FieldMask& forest = *other.forest();
        const auto solid = water::water_mask(other.terrain().lines(), forest.width, forest.width).solid;
        // Reach must equal dry open land cell by cell. A clearing shut in by trees would be open
        // but not reached, and would fail here.
        for (std::size_t cell = 0; cell < solid.size(); ++cell)
            ASSERT_EQ(forest.reach[cell], !solid[cell] && forest.decor[cell] == FieldMask::FIELD);
        // Looks 3 cells beyond the end of the bridge, in the direction away from it, and accepts
        // any reachable cell in the 3 by 3 block there. The index i gives the column by i % 3 - 1
        // and the row by i / 3 - 1.
        const auto leads_on = [&forest](Vec2 end, Vec2 way) {
            const Vec2 before = (end + way.normalised() * 3).rounded();
            for (int i = 0; i < 9; ++i)
                if (forest.in_reach(before + Vec2{1.0 * (i % 3 - 1), 1.0 * (i / 3 - 1)})) return true;
            return false;
        };
        for (const WaterLine& line : other.terrain().lines())
            for (const Bridge& bridge : line.bridges)
                EXPECT_TRUE(leads_on(bridge.a, bridge.a - bridge.b) &&
                            leads_on(bridge.b, bridge.b - bridge.a))
                    << seed << " " << bridge.id.text();
    }
}

TEST(Forest, leaves_the_heads_of_bridges_open) {
    int heads = 0, wooded = 0;
    for (int seed = 0; seed < 3; ++seed) {
        const Kingdom other(seed, SIDE, 2);
        // Stricter than a way around: the four cells straight ahead of the bridge must all be
        // field.
        const auto is_wooded = [&](Vec2 end, Vec2 way) {
            for (const double ahead : {1.0, 2.0, 3.0, 4.0})
                if (!other.forest()->is_field((end + way.normalised() * ahead).rounded())) return true;
            return false;
        };
        for (const WaterLine& line : other.terrain().lines())
            for (const Bridge& bridge : line.bridges) {
                heads += 2;
                wooded += is_wooded(bridge.a, bridge.a - bridge.b) + is_wooded(bridge.b, bridge.b - bridge.a);
            }
    }
    // Without enough bridges the next check would pass with nothing examined.
    EXPECT_GT(heads, 100);
    EXPECT_EQ(wooded, 0) << "of " << heads;
}

TEST(Forest, follows_what_somebody_painted) {
    const Terrain& terrain = kingdom().terrain();
    forest::Painted painted;
    painted.field.resize(field().decor.size());
    // The cells lie row by row with SIDE + 1 = 601 in each, so the corner (300, 30) has the index
    // 30 * 601 + 300 = 18330.
    const auto paint = [&](Vec2 corner, int side) {
        for (int y = 0; y < side; ++y)
            for (int x = 0; x < side; ++x)
                painted.field[static_cast<std::size_t>((corner.y + y) * (SIDE + 1) + corner.x + x)] = 1;
    };
    paint({300, 30}, 20);
    paint(kingdom().center(), 20);
    const FieldMask mask = forest::grow(terrain, 5, {}, painted);
    EXPECT_FALSE(mask.is_field({310, 40}));
    EXPECT_TRUE(mask.is_field({300, 29}));
    EXPECT_TRUE(mask.is_field(kingdom().center() + Vec2{5, 5})) << "nothing grows there";
    // Exactly the 20 * 20 cells of the first square: the square at the throne adds nothing, and no
    // forest grows beyond what was painted.
    EXPECT_EQ(mask.count(FieldMask::FOREST), 400);
}

TEST(Forest, takes_what_was_painted_for_this_world_only) {
    const Terrain& terrain = kingdom().terrain();
    std::string cells(field().decor.size(), '\0');
    cells[9] = 1;
    // The marks describe the rivers and bridges of this terrain, and are stored with the cells so
    // that a later load can compare them.
    const auto marks = geography::of(terrain);
    PaintedForest painted{.seed = 5,
                          .size = SIDE,
                          .w = SIDE + 1,
                          .n = static_cast<int>(cells.size()),
                          .geo = marks.geo,
                          .geo_shape = marks.geo_shape,
                          .geo_v = marks.geo_v,
                          .d = base64::encode(zip::pack(cells))};
    const TemporaryFolder folder;
    const std::string path = folder.path + "/forest.json";
    files::replace(path, json::text(painted));
    const PaintedForest loaded = PaintedForest::load(path);
    ASSERT_EQ(loaded.cells_for(terrain, 5).size(), cells.size());
    EXPECT_EQ(loaded.cells_for(terrain, 5)[9], 1);
    EXPECT_TRUE(loaded.cells_for(terrain, 6).empty());
    EXPECT_TRUE(loaded.cells_for(Kingdom(5, SIDE + 1, 2).terrain(), 5).empty());
    // The seed asked for is still 5 and the size is the same, so only the marks of the rivers can
    // refuse this terrain.
    EXPECT_TRUE(loaded.cells_for(Kingdom(6, SIDE, 2).terrain(), 5).empty()) << "rivers run elsewhere";
    // Data cut short gives no cells. A malformed file and a missing one end the same way below, so
    // callers need only look for an empty result.
    painted.d.resize(8);
    EXPECT_TRUE(painted.cells_for(terrain, 5).empty());
    files::replace(path, "{");
    EXPECT_TRUE(PaintedForest::load(path).cells_for(terrain, 5).empty());
    EXPECT_TRUE(PaintedForest::load(folder.path + "/none.json").cells_for(terrain, 0).empty());
}

TEST(Forest, travels_to_clients_as_it_is) {
    const FieldMaskPack pack = field().pack();
    Kingdom client(5, SIDE, 2);
    // From here on forest() is null until a copy is adopted, so a client must not dereference it
    // before that.
    client.await_forest();
    EXPECT_EQ(client.forest(), nullptr) << "the server's copy comes";
    // Adopting must raise the version, which is how a change of forest can be noticed without
    // comparing cells.
    const auto before = client.forest_version();
    ASSERT_TRUE(client.adopt_forest(pack));
    EXPECT_GT(client.forest_version(), before);
    EXPECT_EQ(client.forest()->decor, field().decor);
    EXPECT_EQ(client.forest()->reach, field().reach);
    EXPECT_EQ(client.forest()->sig(), field().sig());
    EXPECT_EQ(client.forest()->keep, field().keep);
}

TEST(Forest, refuses_a_broken_copy) {
    const auto packed = [](std::string cells) { return base64::encode(zip::pack(cells)); };
    const std::size_t count = field().decor.size();
    const auto digest_of = [](const FieldMask& mask) {
        FieldMask copy = mask;
        copy.sign();
        return copy.digest;
    };
    FieldMask strange = field();
    strange.decor[7] = 4;
    const FieldMaskPack good = field().pack();
    // Seven copies of a good pack, each spoiled in its own way: wrong width, wrong count, altered
    // digest, no reach digest, one cell too few, one too many, and an unknown kind.
    std::vector<FieldMaskPack> bad(7, good);
    bad[0].width = 3;
    bad[1].cells += 1;
    bad[2].digest[0] = bad[2].digest[0] == '0' ? '1' : '0';
    bad[3].reach_digest.clear();
    bad[4].kinds = packed(std::string(count - 1, '\0'));
    bad[5].reach = packed(std::string(count + 1, '\0'));
    // The digest is computed anew for the changed mask, so it matches the cells and the value 4
    // itself has to be refused.
    bad[6].kinds = strange.pack().kinds, bad[6].digest = digest_of(strange);
    Kingdom client(5, SIDE, 2);
    // A good copy goes in first, so that the last check can show that a refused pack leaves the
    // forest in place.
    ASSERT_TRUE(client.adopt_forest(good));
    for (const FieldMaskPack& pack : bad) EXPECT_FALSE(client.adopt_forest(pack));
    EXPECT_EQ(client.forest()->sig(), field().sig()) << "the old one stays";
}

TEST(Forest, grows_on_large_maps_of_rings) {
    EXPECT_EQ(Kingdom(5, 240, 2).forest(), nullptr);
    EXPECT_EQ(Kingdom(5, 240, 1).forest(), nullptr);
}

}  // namespace
