#include <gtest/gtest.h>

#include "mapview/battle_views.h"
#include "mapview/field_place.h"
#include "mapview/order_preview.h"
#include "mapview/picks.h"
#include "tests/game/meadow.h"

namespace {

TEST(order_caption, tells_what_the_finger_is_about_to_do) {
    use_data(Data::load("data"));
    const MapAim camp{.target = "c1",
                      .kind = ObjectKind::camp,
                      .name = "Стоянка гоблинов",
                      .level = 1,
                      .is_alive = true,
                      .deed = rules::MarchDeed{MarchKind::attack, "Атаковать"}};
    MapAim city = camp;
    city.kind = ObjectKind::player;
    const auto caption = [](std::optional<MapAim> aim, bool is_home, const OrderCaption& about) {
        const MapOrder order = picks::order_for(aim);
        return order_caption({.is_home = is_home, .aim = std::move(aim), .order = order}, about);
    };
    EXPECT_EQ(caption(camp, false, {.seconds = 84, .cells = 13.8, .warns = true}),
              "Атаковать → Стоянка гоблинов, ур. 1 · 1:24 · 14 кл. · враг сильнее!");
    EXPECT_EQ(caption(city, false, {.seconds = 84, .cells = 14}), "Атаковать · 1:24 · 14 кл.");
    EXPECT_EQ(caption({}, false, {.is_new = true, .seconds = 9, .cells = 3, .own_cells = 2}),
              "Новый отряд: Идти · 9 с · 3 кл. · +10 % своя земля");
    EXPECT_EQ(caption({}, true, {.seconds = 9, .cells = 3, .own_cells = 2}), "Домой · 9 с · 3 кл.");
}

/// An open land with a player in the middle of it.
struct Sight : Meadow {
    MapLand land{state};
    MapHost host;
    MapArmies armies{state, host};
    MapSight sight(double zoom, bool is_far) const { return {land, armies, host, zoom, is_far}; }
};

TEST(picks, in_the_whole_kingdom_the_whole_sign_answers) {
    Sight land;
    const Vec2 at = land.beside_home(60, 40);
    land.put(ObjectKind::player, at, [](MapObject& city) { city.uid = "u2"; });
    for (int place = 0; place < land.state.fog.size(); ++place) land.state.fog.open(place);
    EXPECT_TRUE(picks::aim_at(land.sight(1, false), at + Vec2{2, 0}));
    EXPECT_FALSE(picks::aim_at(land.sight(1, false), at + Vec2{3, 0}));
    EXPECT_FALSE(picks::is_home(land.sight(1, false), land.beside_home(8, 0), picks::HOME_TAP));
    EXPECT_TRUE(picks::is_home(land.sight(0.03, true), land.beside_home(8, 0), picks::HOME_TAP));
    EXPECT_EQ(picks::cell_on(land.land, {-3, 700}), (Vec2{0, 599}));
}

TEST(field_place, soldiers_stand_neither_in_a_city_nor_in_water) {
    Sight land;
    FieldPlaces places(land.land);
    const std::vector<FightSlot> slots{{.dir = {-1, 0}}};
    const Vec2 open = land.beside_home(25, 0), free = places.of(open, slots, 2.6);
    EXPECT_EQ(free, open - (Vec2{1.3, 0}));
    const Vec2 near = places.of(land.beside_home(3, 0), slots, 2.6);
    EXPECT_GT(near.distance(land.state.home_pos()), 5);
}

TEST(battle_views, a_defenders_report_exchanges_the_sides_and_copies_no_frame) {
    Sight land;
    Report report{.kind = ReportKind::defense, .side = ReportSide::defense, .pos = land.state.home_pos()};
    BattleReport& battle = *(report.battle = BattleReport());
    battle.outer = SideKey::b;
    battle.replay.frames.resize(3);
    battle.replay.groups_a = {{.key = Meadow::FOOT, .initial = 100}};
    battle.replay.groups_b = {{.key = Meadow::FOOT, .initial = 7}};
    const BattleView view = battle_views::former(land.land, report, 1.5, 1);
    EXPECT_EQ(view.frames.data(), battle.replay.frames.data());
    EXPECT_EQ(view.outer, SideKey::b);
    EXPECT_EQ(view.ga.front().n0, 7);
    EXPECT_EQ(view.name_b, "Гарнизон");
    EXPECT_FALSE(view.over);
    EXPECT_TRUE(battle_views::former(land.land, report, 2.5, 1).over);
}

}  // namespace
