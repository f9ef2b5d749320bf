/*
 * Checks that scenery matches the ground it stands on, with and without a forest mask. The list
 * from decor is made once, while has_room decides for the objects present at the moment whether a
 * piece may show.
 */
#include "kingdom/decor.h"

#include <gtest/gtest.h>

#include "kingdom/city_zone.h"
#include "tests/kingdom/tables.h"

namespace {

TEST(Decor, covers_the_forest) {
    const Kingdom kingdom(5, 600, 2);
    const FieldMask& forest = *kingdom.forest();
    const auto scenery = decor(kingdom);
    for (const Decor& piece : scenery) {
        const auto kind = forest.kind_at(piece.at);
        EXPECT_NE(kind, FieldMask::FIELD);
        EXPECT_EQ(piece.mountain, kind == FieldMask::ROCKS);
    }
    const double covered = 1.0 * (std::ssize(forest.decor) - forest.count(FieldMask::FIELD));
    // One piece stands for about nine covered cells, give or take a tenth: 9000 cells would need
    // 900 to 1100 pieces.
    EXPECT_NEAR(static_cast<double>(scenery.size()), covered / 9, covered / 90);
}

TEST(Decor, leaves_room_without_forest) {
    Kingdom kingdom(5, 240, 1);
    MapObject city;
    city.id = "p_a";
    city.kind = ObjectKind::player;
    city.put_at({100, 100});
    kingdom.objects.put(city);
    const auto scenery = decor(kingdom);
    EXPECT_GT(scenery.size(), 300u);
    for (const Decor& piece : scenery) {
        EXPECT_GE(kingdom.terrain().water().river_dist(piece.at), 2.6);
        const bool is_before =
            city_zone::city_rect(city.at()).grown(city_zone::zone_free()).contains(piece.at);
        // Pieces close to the city stay in the list and are only refused by has_room, so the same
        // list serves again once the city is gone.
        EXPECT_FALSE(is_before && has_room(kingdom, piece));
    }
    // It grows again, and nothing else has moved.
    kingdom.objects.clear();
    for (const Decor& piece : scenery) EXPECT_TRUE(has_room(kingdom, piece));
}

}  // namespace
