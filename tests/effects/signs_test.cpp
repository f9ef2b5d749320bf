#include "effects/signs.h"

#include <gtest/gtest.h>

#include "base/random.h"
#include "content/data.h"
#include "effects/staged_battle.h"

namespace {

using Plan = StagedBattle::Plan;

class BattleSignsTest : public testing::Test {
  protected:
    void SetUp() override { use_data(Data::load("data")); }

    /// A battle of the frame, in the second of its view.
    void add(const BattleView& view, Vec2 T) {
        const BattleMoment moment(view);
        const double px = 1 / zoom;
        if (view.enemy.kind == ObjectKind::march)
            signs.push_back(field_signs_of(view, moment, {T - Vec2{100, 0}, T + Vec2{100, 0}}, px));
        else
            signs.push_back(signs_of(view, moment, T, squads_of(view, T, px), px));
    }
    PlacedSigns place() {
        places.begin_fights();
        FightRoom room(places, zoom);
        return place_signs(signs, room, false);
    }

    double zoom = 1;
    FramePlaces places;
    std::vector<BattleSigns> signs;
};

/// The place of a bar, to a hundredth.
void expect_at(const BattleBar& bar, Vec2 at) {
    EXPECT_NEAR(bar.at.x, at.x, 0.01);
    EXPECT_NEAR(bar.at.y, at.y, 0.01);
}

TEST_F(BattleSignsTest, the_bar_of_a_camp_hangs_beside_that_of_its_attackers) {
    const StagedBattle battle(Plan{.enemy = ObjectKind::camp, .dir = {-1, 0}});
    add(battle.view, {});
    const PlacedSigns placed = place();
    ASSERT_EQ(placed.bars.size(), 2U);
    expect_at(placed.bars[0], {-129.6, -104.75});
    expect_at(placed.bars[1], {38.4, -83});
}

TEST_F(BattleSignsTest, numbers_grow_with_what_has_fallen) {
    BattleSigns one;
    one.bars.push_back({.n = 500, .n0 = 1000});
    for (const double lost : {0.4, 50.0, 100.0, 200.0, 900.0, -3.0})
        one.losses.push_back({0, 0, lost, 0.1, true});
    signs.push_back(one);
    std::vector<std::pair<std::string, double>> told;
    for (const PlacedSigns::Text& text : place().texts) told.emplace_back(text.text, text.size);
    const std::vector<std::pair<std::string, double>> expected{
        {"−50", 29.5}, {"−100", 33}, {"−200", 40}, {"−900", 40}, {"+3", 26 + 14 * 0.015}};
    EXPECT_EQ(told, expected);
}

TEST_F(BattleSignsTest, soldiers_whom_a_skill_has_killed_are_told_once) {
    const std::vector<BattleFrame> frames{
        {.second = 0, .troops_a = 100, .troops_b = 100, .groups_a = {60, 40}, .groups_b = {100}},
        {.second = 1, .troops_a = 80, .troops_b = 70, .groups_a = {45, 35}, .groups_b = {70}}};
    const std::vector<BattleEvent> events{{.second = 1,
                                           .side = SideKey::a,
                                           .kind = BattleEventKind::skill,
                                           .name = "Удар",
                                           .value = 900,
                                           .killed = 25},
                                          {.second = 1,
                                           .side = SideKey::b,
                                           .kind = BattleEventKind::skill,
                                           .name = "Удар",
                                           .value = 900,
                                           .killed = 10}};
    for (const SideKey outer : {SideKey::a, SideKey::b}) {
        BattleView view{.frames = frames, .events = events, .outer = outer, .sec = 1.2};
        view.ga = {{TroopType::infantry, 60, 0}, {TroopType::archer, 40, 1}};
        view.gb = {{TroopType::infantry, 100, 0}};
        if (outer == SideKey::b) {
            view.ga = {{TroopType::infantry, 100, 0}};
            view.gb = {{TroopType::infantry, 60, 0}, {TroopType::archer, 40, 0}};
        }
        signs.clear();
        add(view, {});
        std::vector<double> lost;
        for (const BattleSigns::Loss& loss : signs.front().losses) lost.push_back(loss.v);
        const auto expected =
            outer == SideKey::a ? std::vector<double>{7.5, 2.5, 5} : std::vector<double>{5, 10};
        ASSERT_EQ(lost.size(), expected.size());
        for (std::size_t i = 0; i < lost.size(); ++i) EXPECT_NEAR(lost[i], expected[i], 1e-9);
    }
}

TEST_F(BattleSignsTest, whoever_falls_never_comes_back_as_a_number) {
    const std::vector<BattleFrame> frames{
        {.second = 0, .troops_a = 100, .troops_b = 100, .groups_a = {100}, .groups_b = {100}},
        {.second = 1,
         .troops_a = 97,
         .troops_b = 98,
         .groups_a = {97},
         .groups_b = {98},
         .extras_a = {.crit = 50, .crit_kills = 4},
         .extras_b = {.crit = 50, .crit_kills = 5}}};
    for (const ObjectKind kind : {ObjectKind::camp, ObjectKind::march}) {
        BattleView view{.frames = frames, .sec = 1.2};
        view.enemy.kind = kind;
        view.ga = view.gb = {{TroopType::infantry, 100, 0}};
        signs.clear();
        add(view, {});
        for (const BattleSigns::Loss& loss : signs.front().losses) EXPECT_EQ(loss.v, 0);
    }
}

/// Some battles side by side, as on the map, with the levels of other objects between them.
struct Scenery {
    explicit Scenery(std::uint32_t seed) : random(seed) {
        constexpr ObjectKind KINDS[] = {ObjectKind::camp, ObjectKind::roam, ObjectKind::boss,
                                        ObjectKind::march, ObjectKind::player};
        for (int i = 0; i < 4; ++i) {
            const ObjectKind kind = KINDS[random.whole(0, 4)];
            const Vec2 dir = Vec2::at_angle(random.real(0, math::TAU));
            const int squads = kind == ObjectKind::boss ? random.whole(1, 5) : random.whole(1, 2);
            battles.push_back(
                std::make_unique<StagedBattle>(Plan{.enemy = kind,
                                                    .squads = squads,
                                                    .soldiers = random.real(50, 3000),
                                                    .foes = random.real(50, 3000),
                                                    .dir = dir,
                                                    .seed = seed * 10 + static_cast<std::uint32_t>(i),
                                                    .in_field = kind == ObjectKind::march}));
            const double x = random.real(-60, 60), y = random.real(-60, 60);
            centres.push_back({800.0 * (i % 2) + x, 600.0 * (i / 2) + y});
        }
        for (int i = 0; i < 40; ++i) {
            const double x = random.real(-400, 1200), y = random.real(-300, 900);
            badges.push_back(Rect::sized(x, y, 40, 40));
        }
    }

    Random random;
    std::vector<std::unique_ptr<StagedBattle>> battles;
    std::vector<Vec2> centres;
    std::vector<Rect> badges;
};

TEST_F(BattleSignsTest, nothing_hides_a_bar_and_bars_stand_still) {
    for (std::uint32_t seed = 1; seed <= 25; ++seed) {
        Scenery scenery(seed);
        zoom = std::array{1.0, 0.6, 0.45}[seed % 3];
        places.begin({-300 / zoom, -300 / zoom, 1300 / zoom, 600 / zoom});
        for (const Rect& badge : scenery.badges) places.take(badge, FramePlaces::badge);
        std::vector<Vec2> before;
        for (double sec = 0.4; sec < 40; sec += 2.7) {
            SCOPED_TRACE(testing::Message() << "seed " << seed << ", second " << sec);
            signs.clear();
            for (std::size_t i = 0; i < scenery.battles.size(); ++i) {
                BattleView& view = scenery.battles[i]->view;
                view.sec = std::min(sec, scenery.battles[i]->last());
                add(view, scenery.centres[i]);
            }
            const PlacedSigns placed = place();
            std::vector<Vec2> now;
            for (const BattleBar& bar : placed.bars) {
                for (const BattleBar& other : placed.bars)
                    EXPECT_TRUE(&bar == &other ||
                                !bar.box_at(bar.at).grown(-0.01).overlaps(other.box_at(other.at)))
                        << bar.name.text << " and " << other.name.text;
                for (const PlacedSigns::Text& text : placed.texts)
                    EXPECT_FALSE(text.area().grown(-0.01).overlaps(bar.line_at(bar.at)))
                        << text.text << " over " << bar.name.text;
                now.push_back(bar.at);
            }
            EXPECT_TRUE(before.empty() || now == before);
            before = now;
        }
    }
}

TEST_F(BattleSignsTest, a_result_hides_no_name) {
    const Rect view{-1000, -1000, 1000, 1000}, name{-60, -290, 60, -270};
    const auto result = [&] {
        places.begin(view);
        return place().plates.at(0).area;
    };
    BattleSigns over;
    over.plate = {.from = {.p = {0, -280}}, .text = "Победа", .won = true};
    signs.push_back(over);
    EXPECT_TRUE(result().overlaps(name));
    places.take(name, FramePlaces::label);
    // Names are placed last, so those of the frame before count.
    EXPECT_LT(result().bottom, name.top);
    EXPECT_TRUE(result().overlaps(name)) << "nobody has shown it again";
}

TEST_F(BattleSignsTest, what_a_view_lacks_is_left_out) {
    const std::vector<BattleFrame> frames{{.second = 0, .troops_a = 10, .troops_b = 10},
                                          {.second = 1, .troops_a = 5, .troops_b = 5, .groups_a = {5}}};
    const std::vector<BattleEvent> events{
        {.second = 0,
         .side = SideKey::a,
         .kind = BattleEventKind::skill,
         .who = "Никто",
         .name = "Нет такого"},
        {.second = 0, .side = SideKey::b, .kind = BattleEventKind::art, .name = "Рог", .value = 3}};
    for (const ObjectKind kind : {ObjectKind::camp, ObjectKind::march})
        for (const bool over : {false, true}) {
            BattleView view{.frames = frames, .events = events, .sec = 1, .over = over};
            view.enemy.kind = kind;
            signs.clear();
            add(view, {});
            EXPECT_EQ(place().bars.size(), kind == ObjectKind::march ? 2U : 1U);
            view.ga = {{TroopType::infantry, 10, 3}, {TroopType::mage, 10, 3}, {{}, 10, 1}};
            view.gb = {{{}, 10, 0}};
            add(view, {500, 0});
            place();
        }
}

}  // namespace
