#include "effects/figures.h"

#include <gtest/gtest.h>

#include "content/data.h"
#include "effects/boss.h"
#include "effects/staged_battle.h"
#include "effects/wall.h"

namespace {

int figures(std::initializer_list<FigureGroup> groups, Cluster cluster) {
    std::vector<BattleFigure> all;
    add_cluster(all, std::vector<FigureGroup>(groups), cluster);
    return static_cast<int>(all.size());
}

TEST(BattleFigures, are_fewer_the_more_soldiers_have_fallen) {
    const Cluster squad{.c = {}, .fwd = {1, 0}};
    EXPECT_EQ(figures({{TroopType::infantry, 900, 900}}, squad), 14);
    EXPECT_EQ(figures({{TroopType::infantry, 450, 900}}, squad), 7);
    EXPECT_EQ(figures({{TroopType::infantry, 1, 900}}, squad), 1);
    EXPECT_EQ(figures({{TroopType::infantry, 0.4, 900}}, squad), 0);
    EXPECT_EQ(figures({{TroopType::infantry, 700, 700}, {TroopType::mage, 100, 100}}, squad), 14);
}

TEST(BattleFigures, stand_apart_and_behind_those_who_fight_hand_to_hand) {
    std::vector<BattleFigure> all;
    const FigureGroup groups[] = {
        {TroopType::archer, 300, 300}, {TroopType::infantry, 400, 400}, {TroopType::flying, 700, 700}};
    add_cluster(all, groups, {.c = {}, .fwd = {1, 0}, .cap = 30});
    double last_melee = 1e9, first_archer = -1e9;
    for (const BattleFigure& figure : all) {
        if (figure.lane == BattleFigure::Lane::melee) last_melee = std::min(last_melee, figure.ground.x);
        if (figure.lane == BattleFigure::Lane::back) first_archer = std::max(first_archer, figure.ground.x);
        for (const BattleFigure& other : all)
            if (&other != &figure && other.lane == figure.lane) {
                EXPECT_GT(figure.ground.distance(other.ground), 12);
            }
    }
    EXPECT_GT(last_melee, first_archer);
}

TEST(BattleFigures, storm_a_wall_without_standing_in_it) {
    use_data(Data::load("data"));
    constexpr Vec2 T{500, 300};
    for (int i = 0; i < 24; ++i) {
        const Vec2 dir = Vec2::at_angle(math::TAU * i / 24);
        const StagedBattle battle({.enemy = ObjectKind::player,
                                   .race = Race::orcs,
                                   .dir = dir,
                                   .seed = static_cast<std::uint32_t>(i + 1)});
        battle.view.wall_tex.wait();
        for (const double px : {1.0, 2.2}) {
            const BattleSquad squad = squads_of(battle.view, T, px).front();
            ASSERT_TRUE(squad.at_wall);
            const CityWall wall(battle.view.wall_tex, battle.view.wall_rect);
            EXPECT_TRUE(wall.is_solid(*squad.at_wall - T - squad.dir * 3));
            std::vector<BattleFigure> all;
            const FigureGroup groups[] = {{TroopType::infantry, 900, 900}};
            add_cluster(all, groups, {.c = squad.place + squad.dir * 70, .fwd = -squad.dir, .spread = 1.6});
            wall.hug(all, squad.place, T, squad.dir, px);
            double nearest = 1e9;
            for (const BattleFigure& figure : all) {
                const auto gap = wall.gap(figure.ground - T, squad.dir);
                if (!gap) continue;
                EXPECT_GE(*gap, 0) << "direction " << i;
                nearest = std::min(nearest, *gap);
            }
            EXPECT_LE(nearest, 3 * px + 2) << "direction " << i;
        }
    }
}

TEST(Boss, draws_back_and_strikes_in_each_round) {
    const std::pair<double, int> poses[] = {{1.99, 0}, {2, 1}, {2.49, 1}, {2.5, 2}, {3, 0}, {5.1, 1}};
    for (const auto& [t, pose] : poses) EXPECT_EQ(boss_pose(t), pose) << t;
}

}  // namespace
