#include "nav/router.h"

#include "nav/territory.h"
#include "tests/kingdom/tables.h"

namespace {

/// The open land of an offline game, with a city at one edge of it.
struct Land {
    Kingdom kingdom{1, Kingdom::BASE, 1};
    NavGrid grid{kingdom};
    Traveller who;

    explicit Land(Vec2 home) {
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
    ASSERT_GE(route.points.size(), points.size());
    auto at = route.points.begin();
    for (const Vec2 point : points) EXPECT_LT(point.distance(*at++), 0.001) << at[-1].x << ", " << at[-1].y;
}

TEST(Router, LetsArmiesLeaveTheWallSideBySide) {
    Land land({0, 0});
    const Route first = land.leave({20, 0});
    expect_begins(first, {{2.544, 0.203}, {4.23, 0}, {20, 0}});
    land.who.standing = land.who.at_walls = {first.points.front()};
    expect_begins(land.leave({20, 0}), {{1.36, 1.408}, {4.23, 3.305}});
}

TEST(Router, EndsBesideTheTargetWhereTheFightHidesNoCity) {
    Land land({8, 0});
    land.put("k1", ObjectKind::camp, {0, 0});
    const Route route = land.leave({0, 0}, {"k1"});
    const Route ends = Router(land.grid, land.who, 0).edge_path_to(route, *land.kingdom.objects.find("k1"));
    EXPECT_LT(ends.points.back().distance({1.35, 2.338}), 0.001);
}

TEST(Territory, MakesWaysShorter) {
    const Territory territory{{{{0, 0}, 10}}};
    const std::vector<Vec2> way{{0, 0}, {9, 0}, {9, 12.5}};
    EXPECT_NEAR(path_cost(way, territory), 20.245, 0.001);
    const Along half = along_cost(way, 0.5, territory);
    EXPECT_LT(half.at.distance({9, 2.135}), 0.001);
    EXPECT_EQ(half.leg, 1U);
}

}  // namespace
