#include "mapview/near_city.h"

#include <gtest/gtest.h>

#include "game/march/routes.h"
#include "tests/game/meadow.h"

namespace {

/// The player's city, and an army that leaves it.
struct Gate : Meadow {
    MapLand land{state};
    std::vector<Vec2> way = rules::path_for(state, {{FOOT, 300}}, {}, beside_home(12, 9)).points;

    NearCity seen(double seconds, double cells, MarchPhase phase = MarchPhase::out) {
        return near_city(land,
                         {.at = geometry::point_along(way, cells),
                          .phase = phase,
                          .way = way,
                          .start = 100,
                          .end = 200,
                          .now = 100 + seconds,
                          .uid = state.uid},
                         1);
    }
};

TEST(near_city, armies_come_out_of_the_wall_small_and_faint) {
    Gate gate;
    ASSERT_GT(gate.way.front().y, gate.state.home_pos().y);  // before the city
    EXPECT_EQ(gate.seen(0, 0).alpha, 0);
    EXPECT_NEAR(gate.seen(0.2, 0).alpha, 0.5, 1e-9);
    EXPECT_EQ(gate.seen(0.4, 0).alpha, 1);
    EXPECT_NEAR(gate.seen(1, 0).scale, 0.6, 1e-9);
    EXPECT_NEAR(gate.seen(1, 0.75).scale, 0.8, 1e-9);
    EXPECT_NEAR(gate.seen(1, 1.5).scale, 1, 1e-9);
}

TEST(near_city, who_passes_a_friends_city_vanishes_behind_its_roofs) {
    Gate gate;
    gate.state.uid = "u1";
    gate.put(ObjectKind::player, gate.beside_home(30, 0), [](MapObject& city) {
        city.uid = "u2";
        city.alliance = "a1";
    });
    const auto alpha = [&](Vec2 at, Id alliance) {
        return near_city(gate.land, {.at = at, .phase = MarchPhase::idle, .uid = "u3", .alliance = alliance},
                         1)
            .alpha;
    };
    EXPECT_EQ(alpha(gate.beside_home(30, 0), "a1"), 0);
    EXPECT_EQ(alpha(gate.beside_home(30, 0), "a2"), 1);  // nobody hides an enemy
    EXPECT_EQ(alpha(gate.beside_home(37, 0), "a1"), 1);
}

}  // namespace
