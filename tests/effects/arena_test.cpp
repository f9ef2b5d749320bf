#include <gtest/gtest.h>

#include "content/data.h"
#include "effects/arena_fx.h"
#include "effects/skill_fx.h"
#include "effects/staged_battle.h"

namespace {

class ArenaTest : public testing::Test {
  protected:
    void SetUp() override { use_data(Data::load("data")); }
};

ArenaReplay of_frames(std::size_t frames) {
    ArenaReplay rep;
    rep.frames.resize(frames);
    return rep;
}

TEST_F(ArenaTest, the_clock_counts_what_is_left_on_the_screen) {
    const struct {
        std::size_t frames;
        double rate;
        const char* clock;
    } cases[] = {{7, 0.35, "0:18"}, {20, 21.4 / 28, "0:25"}, {40, 1, "0:39"}, {0, 1, "0:01"}};
    for (const auto& [frames, rate, clock] : cases)
        EXPECT_EQ(ArenaFx::clock(of_frames(frames), 0, rate), clock) << frames;
    EXPECT_NEAR(ArenaFx::result_at(of_frames(7), 0.35), 8.68, 1e-9);
}

TEST_F(ArenaTest, squads_march_to_where_they_fight) {
    constexpr Vec2 SCREEN{1600, 900};
    EXPECT_EQ(ArenaFx::squad_pos(SideKey::a, 0, 1, SCREEN, 0), (Vec2{320, 468}));
    EXPECT_NEAR(ArenaFx::squad_pos(SideKey::a, 0, 1, SCREEN, 1.5).x, 524, 1e-9);
    EXPECT_NEAR(ArenaFx::squad_pos(SideKey::b, 3, 4, SCREEN, 9, TroopType::archer).x, 960, 1e-9);
    EXPECT_EQ(ArenaFx::squad_pos(SideKey::b, 3, 4, SCREEN, 9).y, 675);
}

TEST_F(ArenaTest, any_second_can_be_drawn_and_lacking_parts_are_left_out) {
    Item item;
    ArenaReplay rep = staged_arena(3, 2);
    const auto draw_all = [&] {
        for (double sec = 0; sec < 30; sec += 1.3) {
            item.clear();
            ArenaFx::draw(item, {1600, 900}, rep, sec);
        }
    };
    draw_all();
    rep.heroes_a.clear();
    rep.events.push_back(
        {.second = 3, .side = SideKey::a, .kind = BattleEventKind::skill, .who = "Никто", .name = "Нет"});
    for (BattleFrame& frame : rep.frames) frame.groups_b.clear();
    draw_all();
    rep.groups_a.clear();
    draw_all();
    rep.frames.clear();
    draw_all();
}

TEST_F(ArenaTest, skills_live_as_long_as_they_act) {
    const std::pair<const char*, double> lives[] = {
        {"Дождь стрел", 6}, {"Рассветная песнь", 1.2}, {"Голос грома", 1.4}};
    for (const auto& [name, life] : lives) {
        const SkillEffect* const effect = SkillFx::effect(name);
        ASSERT_TRUE(effect) << name;
        EXPECT_EQ(SkillFx::life(*effect), life) << name;
    }
    EXPECT_FALSE(SkillFx::effect("Нет такого"));
}

TEST_F(ArenaTest, a_hit_pushes_away_whom_it_reaches) {
    const SkillFx::Cast cast{
        .effect = SkillFx::effect("Дождь стрел"), .tgt = {100, 100}, .age = 0.15, .sc = 1.4};
    std::vector<BattleFigure> figures{{.p = {100, 100}, .ground = {100, 100}},
                                      {.p = {500, 100}, .ground = {500, 100}}};
    SkillFx::recoil(figures, std::span(&cast, 1));
    EXPECT_NEAR(figures[0].p.x, 114, 1e-9);
    EXPECT_EQ(figures[1].p, (Vec2{500, 100}));
}

}  // namespace
