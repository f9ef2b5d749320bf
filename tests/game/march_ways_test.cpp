#include <gtest/gtest.h>

#include "game/march/position.h"
#include "game/march/repath.h"
#include "game/march/routes.h"
#include "game/march/speed.h"
#include "nav/router.h"
#include "tests/game/city.h"

namespace {

const Army RIDERS{{{TroopType::cavalry, 1}, 100}};

/// The player's city on an empty meadow.
struct Meadow : City {
    Meadow() {
        state.settle_on(std::make_unique<Kingdom>(Terrain(120, {}, {})));
        state.home_cell = Vec2{40, 60};
        state.marches.clear();
    }

    void put(Id id, ObjectKind kind, Vec2 at) {
        MapObject object;
        object.id = id, object.kind = kind, object.x = at.x, object.y = at.y;
        state.kingdom->objects.put(object);
    }
    March& send(MarchTarget target, Vec2 to) {
        March march;
        march.id = Id("m" + std::to_string(state.next_id++));
        march.target = target, march.troops = RIDERS;
        march.from = state.home_pos(), march.to = to;
        march.path = rules::path_for(state, RIDERS, target, to).points;
        march.start = state.now();
        march.arrive =
            march.start + rules::travel_time(state, march.path, rules::army_speed(state, RIDERS), 5);
        return state.marches.emplace_back(march);
    }
};

double gap(std::span<const Vec2> way, Vec2 p) {
    double least = 1e9;
    for (std::size_t i = 1; i < way.size(); ++i)
        least = std::min(least, geometry::segment_distance(p, way[i - 1], way[i]));
    return least;
}

TEST(MarchWays, lead_from_the_wall_to_the_targets_side) {
    Meadow land;
    land.put("k1", ObjectKind::camp, {80, 60});
    const March march = land.send("k1", {80, 60});
    const CityPicture city{{40, 60}, Race::humans, data().game.kingdom.city_edge.city};
    EXPECT_TRUE(city_wall::at_wall(city, march.path.front()));
    EXPECT_NEAR(march.path.back().distance({80, 60}), 2.7, 1e-9);
    EXPECT_EQ(rules::march_pos(land.state, march), march.path.front());
    land.wait(static_cast<double>(march.arrive - march.start));
    EXPECT_EQ(rules::march_pos(land.state, march), march.path.back());
}

TEST(MarchWays, are_walked_faster_on_own_land) {
    Meadow land;
    March march;
    march.path = {{40, 60}, {56, 60}};
    march.start = 1000, march.arrive = 1100;
    // The first 8 of 16 cells are the player's.
    EXPECT_GT(rules::march_pos(land.state, march, 1047.7).x, 48);
    EXPECT_LT(rules::march_pos(land.state, march, 1047.5).x, 48);
    EXPECT_EQ(rules::march_path_left(land.state, march, 1100).front(), (Vec2{56, 60}));
}

TEST(MarchWays, turn_aside_for_what_appears) {
    Meadow land;
    land.put("k1", ObjectKind::camp, {100, 60});
    land.send("k1", {100, 60});
    const auto appears = [&land](Id id, Vec2 at) {
        land.put(id, ObjectKind::camp, at);
        return rules::repath_blocked(land.state, Roadblocks(rules::nav(land.state).take_fresh()),
                                     land.state.now());
    };
    land.wait(20);
    EXPECT_FALSE(appears("k2", {70, 70})) << "beside the way";
    EXPECT_TRUE(appears("k3", {70, 60}));
    const March& march = land.state.marches.front();
    EXPECT_GT(gap(march.path, {70, 60}), 1.5);
    EXPECT_EQ(march.start, land.state.now());

    land.wait(3);
    EXPECT_FALSE(appears("k4", {85, march.path[march.path.size() - 2].y}))
        << "so soon it does not turn again";
    land.wait(3);
    EXPECT_TRUE(appears("k5", rules::march_path_left(land.state, march, land.clock.now())[1]));
}

TEST(MarchWays, lead_around_what_comes_back) {
    Meadow land;
    GameState& state = land.state;
    land.put("k1", ObjectKind::camp, {100, 60});
    land.put("k2", ObjectKind::camp, {70, 60});
    state.kingdom->objects.change("k2", [&](MapObject& camp) {
        camp.alive = false;
        camp.respawn_at = state.now() + 20;
    });
    land.send("k1", {100, 60});
    EXPECT_LT(gap(state.marches.front().path, {70, 60}), 1);
    state.touch();
    land.wait(19);
    rules::tick(state);
    EXPECT_LT(gap(state.marches.front().path, {70, 60}), 1);
    land.wait(1);
    rules::tick(state);
    EXPECT_GT(gap(state.marches.front().path, {70, 60}), 1.5);
}

TEST(MarchWays, follow_a_target_that_was_moved) {
    Meadow land;
    land.put("k1", ObjectKind::camp, {80, 60});
    land.send("k1", {80, 60});
    land.wait(20);
    land.state.kingdom->objects.change("k1", [](MapObject& camp) { camp.y = 80; });
    EXPECT_TRUE(rules::repath_moved(land.state, std::array{Id("k1")}, land.state.now()));
    const March& march = land.state.marches.front();
    EXPECT_EQ(march.to, (Vec2{80, 80}));
    EXPECT_LT(march.path.back().distance({80, 80}), 3.8);
}

TEST(MarchWays, leave_the_city_zone_to_its_guests_for_a_while) {
    Meadow land;
    land.put("k1", ObjectKind::camp, {45, 60});
    March& march = land.send("k1", {45, 60});
    march.phase = MarchPhase::fight;
    EXPECT_TRUE(rules::fix_city_zone(land.state).empty());
    march.phase = MarchPhase::back;
    land.state.touch();
    land.play(29);
    EXPECT_EQ(land.state.kingdom->objects.find("k1")->at(), (Vec2{45, 60}));
    land.play(1);
    EXPECT_GT(land.state.kingdom->objects.find("k1")->at().distance({40, 60}), 6);
}

}  // namespace
