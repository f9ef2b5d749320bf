/*
 * Takes marches through the router from the city wall to the place of the fight, on open land and
 * on a ring map with gates and forest. What the traveller is, his home, alliance and armies
 * already at the wall, decides which way he gets, so the tests change it between two searches and
 * compare. A new router is made for each search and so starts from the traveller as he is then.
 * The last test measures the cost of ways through a territory.
 */
#include "nav/router.h"

#include "kingdom/gates.h"
#include "nav/territory.h"
#include "tests/kingdom/small_world.h"

namespace {

/// The open land of an offline game, with a city at one edge of it.
struct HomeLand {
    Kingdom kingdom{1, Kingdom::BASE, 1};
    NavGrid grid{kingdom};
    Traveller who;

    explicit HomeLand(Vec2 home) {
        who.home = home;
        grid.follow(0, home);
    }

    void put(Id id, ObjectKind kind, Vec2 at) {
        MapObject object;
        object.id = id, object.kind = kind, object.x = at.x, object.y = at.y;
        kingdom.objects.put(std::move(object));
        grid.follow(0, who.home);
    }

    Route leave(Vec2 to, std::vector<Id> free = {}) {
        Router router(grid, who, 0);
        return router.exit_edge(router.march_route(*who.home, to, free), free);
    }
};

void expect_begins(const Route& route, std::initializer_list<Vec2> points) {
    // This stops only this function, not the test that called it, but it keeps the iterator below
    // from running past the end.
    ASSERT_GE(route.points.size(), points.size());
    auto at = route.points.begin();
    // The iterator has already moved on when the message is written, so at[-1] is the point just
    // compared.
    for (const Vec2 point : points) EXPECT_LT(point.distance(*at++), 0.001) << at[-1].x << ", " << at[-1].y;
}

TEST(Router, lets_armies_leave_the_wall_side_by_side) {
    HomeLand land({0, 0});
    const Route first = land.leave({20, 0});
    expect_begins(first, {{2.544, 0.203}, {4.23, 0}, {20, 0}});
    // The start of the first army now counts as taken. The second one starts about 1.69 cells from
    // it and crosses the same side of the edge at y = 3.305 instead of 0.
    land.who.standing = land.who.at_walls = {first.points.front()};
    expect_begins(land.leave({20, 0}), {{1.36, 1.408}, {4.23, 3.305}});
}

TEST(Router, ends_beside_the_target_where_the_fight_hides_no_city) {
    HomeLand land({8, 0});
    land.put("k1", ObjectKind::camp, {0, 0});
    const Route route = land.leave({0, 0}, {"k1"});
    const Route ends = Router(land.grid, land.who, 0).edge_path_to(route, *land.kingdom.objects.find("k1"));
    // The end is 2.7 cells from the camp but turned by 60 degrees from the straight line to the
    // city, on which it would be {2.7, 0}.
    EXPECT_LT(ends.points.back().distance({1.35, 2.338}), 0.001);
}

/// A ring map in which guards hold every gate. Forest grows there.
class Rings : public SmallWorld {
  protected:
    Rings() : kingdom(5, SIDE, 2), grid(kingdom) {
        for (MapObject& gate : gates::make(kingdom.terrain())) kingdom.objects.put(std::move(gate));
        grid.follow(0);
        who.alliance = "ours";
    }

    Route walk(Vec2 from, Vec2 to, std::vector<Id> free = {}) {
        return Router(grid, who, 0).march_route(from, to, free);
    }
    /// An open place so far from the centre, straight down.
    Vec2 below(double distance) const {
        // The search for open ground steps to the right, so the distance holds along y, and the
        // true one may be a little larger.
        Vec2 p = kingdom.center() + Vec2{0, distance};
        while (grid.ground().terrain().has(Cell::at(p))) p.x += 1;
        return p;
    }

    Kingdom kingdom;
    NavGrid grid;
    Traveller who;
};

TEST_F(Rings, let_nobody_through_but_the_holders_of_a_gate) {
    const Vec2 outside = below(130), inside = below(80);
    EXPECT_TRUE(walk(outside, inside).fallback);
    EXPECT_FALSE(Router(grid, who, 0).ring_block_to(outside, inside).empty());

    const GateSpec& gate = *std::ranges::find(kingdom.terrain().gates, GateKind::pass1, &GateSpec::sub);
    // The test does not follow the grid again after this change, and the next search must still
    // see who holds the gate.
    kingdom.objects.change(gate.id, [](MapObject& held) { held.alliance = "ours"; });
    const Route route = walk(outside, inside);
    EXPECT_TRUE(route.is_clean());
    // Ways pass 0.3 cells beyond both ends of a gate, so coming from outside they meet b - along
    // first and then a + along.
    const Vec2 along = (gate.a - gate.b).normalised() * 0.3;
    const auto in =
        std::ranges::find_if(route.points, [&](Vec2 p) { return p.distance(gate.b - along) < 1e-6; });
    // The entry must not be the last point, because the next line reads the one after it.
    ASSERT_LT(in, route.points.end() - 1) << "from end to end of the only open gate";
    EXPECT_LT(in[1].distance(gate.a + along), 1e-6);
}

TEST_F(Rings, let_everybody_home_and_up_to_a_gate) {
    who.home = below(80);
    const std::vector<Vec2> home = Router(grid, who, 0).home_path(below(130));
    EXPECT_LT(home.back().distance(*who.home), 4);
    // Without a home nothing but the freed gate itself can explain a clean route to it.
    who.home.reset();
    const GateSpec& gate = *std::ranges::find(kingdom.terrain().gates, GateKind::pass1, &GateSpec::sub);
    EXPECT_TRUE(walk(below(130), gate.p, {gate.id}).is_clean());
}

TEST_F(Rings, refuse_marches_into_forest) {
    const Vec2 from = below(130);
    Vec2 trees = from;
    while (!grid.ground().in_forest(trees)) trees.x += 1;
    EXPECT_TRUE(walk(from, trees).forest);
    who.home = trees + Vec2{5, 0};
    EXPECT_FALSE(walk(from, trees).forest) << "around his city everybody knows his way";
}

TEST(Territory, makes_ways_shorter) {
    const Territory territory{{{{0, 0}, 10}}};
    const std::vector<Vec2> way{{0, 0}, {9, 0}, {9, 12.5}};
    EXPECT_NEAR(path_cost(way, territory), 20.245, 0.001);
    const Along half = along_cost(way, 0.5, territory);
    // The way is 21.5 cells long but costs 20.245. Half of that is spent after 11.135 cells,
    // beyond the middle at 10.75, because the cheaper land comes first: 9 on the first leg and
    // 2.135 on the second.
    EXPECT_LT(half.at.distance({9, 2.135}), 0.001);
    EXPECT_EQ(half.leg, 1U);
}

}  // namespace
