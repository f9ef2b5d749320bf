/*
 * Follows objects from the kingdom onto the ground that ways are searched on: which cells they
 * close, whose place a point is, and what has newly appeared. An object is put, changed or removed
 * in the kingdom first, and a follow of the grid then brings the ground up to date. The put of
 * Land does both.
 */
#include "nav/ground.h"

#include "tests/nav/land.h"

namespace {

struct Drawn : Land {
    /// The cells around a place: "#" is closed.
    std::vector<std::string> around(Cell middle, int reach) {
        // This is a copy, so marking the objects on it leaves the grid's own terrain as it was.
        Cells closed = grid.ground().terrain();
        grid.ground().mark(closed, grid.ground().terrain(), closed.map());
        std::vector<std::string> rows;
        for (int y = -reach; y <= reach; ++y) {
            std::string& row = rows.emplace_back();
            for (int x = -reach; x <= reach; ++x) row += closed.has(middle + Cell{x, y}) ? '#' : '.';
        }
        return rows;
    }
};

TEST(Ground, is_closed_where_something_stands) {
    Drawn land;
    land.put("k1", ObjectKind::camp, {20, 20});
    land.put("k2", ObjectKind::flag, {22, 20});
    const std::vector<std::string> both{".....", ".####", ".####", ".####", "....."};
    EXPECT_EQ(land.around({20, 20}, 2), both);
    // Column x = 21, the fourth character, is closed by both objects. It has to stay closed for
    // k1, while x = 22 opens.
    land.kingdom.objects.remove("k2");
    land.grid.follow(0);
    const std::vector<std::string> one{".....", ".###.", ".###.", ".###.", "....."};
    EXPECT_EQ(land.around({20, 20}, 2), one) << "what both covered is still closed";

    land.put("p_u1", ObjectKind::player, {20, 70});
    // Row i shows y = 64 + i, so the city closes y = 66 to 75: four cells above its middle and
    // five below.
    const std::vector<std::string> city = land.around({20, 70}, 6);
    EXPECT_EQ(city[1], ".............");
    EXPECT_EQ(city[2], "..#########..");
    EXPECT_EQ(city[11], "..#########..") << "squads stand farther from its front";
    EXPECT_EQ(city[12], ".............");
}

TEST(Ground, knows_who_stands_at_a_place) {
    Land land;
    land.put("p_u1", ObjectKind::player, {20, 70});
    land.put("k1", ObjectKind::camp, {20, 30});
    const Ground& ground = land.grid.ground();
    EXPECT_EQ(ground.ids_at({23.9, 70}), std::vector{Id("p_u1")});
    EXPECT_TRUE(ground.ids_at({24, 70}).empty());
    EXPECT_EQ(ground.ids_at({22.2, 30}), std::vector{Id("k1")});
    EXPECT_TRUE(ground.ids_at({22.3, 30}).empty());
    // The camp's middle is 4.4 cells away, more than the 3 asked for, so its own extent counts,
    // too.
    EXPECT_EQ(ground.ids_near({24.4, 30}, 3), std::vector{Id("k1")});
}

TEST(Ground, holds_the_players_own_city_until_the_map_has_it) {
    Land land;
    land.grid.follow(0, Vec2{20, 70});
    EXPECT_EQ(land.grid.ground().ids_at({20, 70}).size(), 1U);
    land.put("p_u1", ObjectKind::player, {20, 70});
    // The city held for the player must give way to the real one, or two would be found at this
    // place.
    land.grid.follow(0, Vec2{20, 70});
    EXPECT_EQ(land.grid.ground().ids_at({20, 70}), std::vector{Id("p_u1")});
}

TEST(Ground, tells_what_is_new_on_the_way) {
    Land land;
    land.put("k1", ObjectKind::camp, {20, 20});
    EXPECT_TRUE(land.grid.take_fresh().empty()) << "it stood there from the beginning";
    land.put("k2", ObjectKind::camp, {40, 20});
    land.kingdom.objects.change("k1", [](MapObject& camp) { camp.x = 20.4; });
    land.grid.follow(1);
    // The follow inside put has already seen k2, and it is still listed after another follow: new
    // obstacles gather until they are taken.
    const std::vector<Obstacle> fresh = land.grid.take_fresh();
    ASSERT_EQ(fresh.size(), 1U) << "a small step is none";
    EXPECT_EQ(fresh[0].id, Id("k2"));
    EXPECT_TRUE(land.grid.take_fresh().empty());
}

}  // namespace
