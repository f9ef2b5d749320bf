/*
 * Checks when an object blocks the way, where a wandering band is at a given time, and which
 * radius an obstacle gets from the tables. The blocking cases ask one second before respawn_at and
 * at that very second, which already counts as back.
 */
#include "kingdom/map_object.h"

#include <gtest/gtest.h>

#include "kingdom/obstacles.h"
#include "tests/kingdom/tables.h"

namespace {

TEST(MapObject, stands_in_the_way_while_it_is_there) {
    struct Case {
        ObjectKind kind;
        bool alive;
        std::optional<double> left;
        bool blocks_before, blocks_after;  ///< the second at which it comes back
    };
    // A node with 0.4 left is as good as gone until 1000, while one with 1 left that is not alive
    // stays away; fallen camps and bosses return, ruins do not.
    const Case cases[] = {
        {ObjectKind::camp, true, {}, true, true},     {ObjectKind::camp, false, {}, false, true},
        {ObjectKind::boss, false, {}, false, true},   {ObjectKind::node, true, 0.4, false, true},
        {ObjectKind::node, false, 1, false, false},   {ObjectKind::mana, true, 800, true, true},
        {ObjectKind::ruins, false, {}, false, false}, {ObjectKind::player, true, {}, true, true},
        {ObjectKind::roam, true, {}, false, false},   {ObjectKind::gate, true, {}, false, false},
    };
    for (const Case& c : cases) {
        MapObject object;
        object.kind = c.kind;
        object.alive = c.alive;
        object.left = c.left;
        object.respawn_at = 1000;
        EXPECT_EQ(object.is_obstacle(999), c.blocks_before) << name_of(c.kind) << c.alive;
        EXPECT_EQ(object.is_obstacle(1000), c.blocks_after) << name_of(c.kind) << c.alive;
    }
}

TEST(MapObject, bands_walk_around_their_cell) {
    MapObject band;
    band.x = 10, band.y = 20;
    band.radius = 2, band.period = 240, band.phase = math::PI / 2;
    EXPECT_NEAR(band.position_at(0).distance({10, 21.6}), 0, 1e-9);
    // Seven rounds change nothing and a quarter more turns the phase to PI, so x is 10 - 2 = 8. At
    // second 0 y was 20 + 0.8 * 2 = 21.6, so the path is a flattened circle.
    EXPECT_NEAR(band.position_at(240 * 7 + 60).distance({8, 20}), 0, 1e-9);
}

TEST(Obstacles, tables_override_their_radius) {
    GameTable game;
    game.kingdom.city_avoid_r = 5;
    game.nav.r[ObjectKind::camp] = 2;
    EXPECT_EQ(obstacles::nav_r(ObjectKind::camp, game), 2);
    EXPECT_EQ(obstacles::r_of(ObjectKind::camp, game), 2);
    EXPECT_EQ(obstacles::nav_r(ObjectKind::player, game), 4);
    // Without an entry of its own a city takes city_avoid_r; the entry of 3 set below replaces it.
    EXPECT_EQ(obstacles::r_of(ObjectKind::player, game), 5);
    game.nav.r[ObjectKind::player] = 3;
    EXPECT_EQ(obstacles::r_of(ObjectKind::player, game), 3);
    EXPECT_EQ(obstacles::r_of(ObjectKind::roam, game), 1.5);
}

}  // namespace
