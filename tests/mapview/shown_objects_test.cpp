#include "mapview/shown_objects.h"

#include <gtest/gtest.h>

#include "engine/frames.h"
#include "game/city/sight.h"
#include "mapview/host.h"
#include "mapview/map_view.h"
#include "tests/engine/stage.h"
#include "tests/game/meadow.h"

namespace {

/// Others attack a flag beside the player's city, and the kingdom decides at once.
struct Siege : Meadow {
    struct Host : MapHost {
        std::vector<OtherMarch> armies;
        std::vector<FightView> seen;
        std::span<const OtherMarch> others() const override { return armies; }
        std::span<const FightView> fights() const override { return seen; }
    } host;
    const Vec2 place = beside_home(12, 0);
    const Id flag = put(ObjectKind::flag, place, [](MapObject& object) {
        object.alliance = "a2";
        object.tag = "ЛИС";
    });
    const Vec2 camp_of_others = place + Vec2{20, 0};

    OtherMarch& army() { return host.armies.front(); }
    void send_army() {
        host.armies = {{.uid = "u2",
                        .id = "m1",
                        .race = Race::orcs,
                        .name = "Грумм",
                        .count = 800,
                        .target = flag,
                        .from = camp_of_others,
                        .to = place,
                        .path = {camp_of_others, place},
                        .start = state.now() - 60,
                        .arrive = state.now() + 1}};
    }
    /// The kingdom tells the result first, and then how it came to that.
    void take_flag() {
        state.kingdom->objects.remove(flag);
        army().phase = MarchPhase::back;
        army().back_path = {place, camp_of_others};
        army().back_start = state.now();
        army().back_end = state.now() + 1000;
    }
    static Replay replay() {
        Replay fight;
        fight.frames.resize(20);
        for (BattleFrame& frame : fight.frames) {
            frame.groups_a = {800};
            frame.groups_b = {300};
        }
        fight.groups_a = fight.groups_b = {{.key = FOOT, .initial = 800}};
        return fight;
    }
    void show_fight() {
        FightView fight{replay()};
        fight.uid = army().uid;
        fight.pos = place;
        fight.slots = {{.march = army().id, .dir = {1, 0}}};
        fight.start = state.sys_time();
        fight.marches = {army().id};
        fight.target = flag;
        host.seen = {fight};
    }
};

/// The player looks at it on the map.
struct WatchedSiege : Siege {
    MapView map{stage(), state, host};

    WatchedSiege() {
        UI::fonts();
        rules::reveal(state, place, 60);
        map.setup();
        map.set_active(true);
        map.center_on(place);
    }
    /// As many as he sees, once the pictures are there.
    std::size_t armies() const {
        do
            for (int i = 0; i < 20; ++i) frames::pass(0.05);
        while (Texture::any_loading());
        return map.plates().size();
    }
};

TEST(shown_objects, stay_as_they_were_until_the_fight_for_them_has_been_seen) {
    Siege siege;
    ShownObjects shown(siege.state.kingdom->objects);
    const auto flags = [&] {
        shown.look(siege.state, siege.host, {});
        EXPECT_EQ(shown.in(Rect::around(siege.place, siege.place).grown(1)).size(),
                  shown.of(ObjectKind::flag).size());
        return shown.of(ObjectKind::flag).size();
    };
    siege.send_army();
    EXPECT_EQ(flags(), 1);
    siege.wait(1);
    siege.take_flag();
    EXPECT_EQ(flags(), 1);
    siege.wait(2);
    siege.show_fight();
    EXPECT_EQ(flags(), 1);
    siege.wait(20);
    EXPECT_EQ(flags(), 1);
    EXPECT_EQ(shown.find(siege.flag)->tag, "ЛИС");
    siege.host.seen.clear();
    siege.wait(0.1);
    EXPECT_EQ(flags(), 0);
    EXPECT_FALSE(shown.find(siege.flag));
}

TEST(shown_objects, are_not_beaten_yet_for_who_comes_amid_the_fight) {
    Siege siege;
    const Id boss = siege.put(ObjectKind::boss, siege.place, [](MapObject& object) { object.alive = false; });
    ShownObjects shown(siege.state.kingdom->objects);
    EXPECT_TRUE(shown.look(siege.state, siege.host, {&boss, 1}));
    EXPECT_TRUE(shown.find(boss)->alive);
    siege.wait(0.1);
    EXPECT_TRUE(shown.look(siege.state, siege.host, {}));
    EXPECT_FALSE(shown.find(boss)->alive);
    // The army that has just arrived there held it back as it was found.
    siege.send_army();
    siege.army().target = boss;
    shown.look(siege.state, siege.host, {});
    EXPECT_TRUE(shown.look(siege.state, siege.host, {&boss, 1}));
    EXPECT_TRUE(shown.find(boss)->alive);
}

TEST(shown_objects, come_back_for_the_replay_of_a_fight) {
    Siege siege;
    const Id camp = siege.put(ObjectKind::camp, siege.place, [](MapObject& object) {
        object.sub = "goblin_2";
        object.level = 2;
    });
    Report report{.kind = ReportKind::camp, .target_id = camp, .pos = siege.place};
    siege.state.reports = {report, report};  // of the newer one only the head is here
    siege.state.reports.back().battle = BattleReport{.enemy = {.sub = "goblin_2", .level = 2}};
    ShownObjects shown(siege.state.kingdom->objects);
    for (const bool is_gone : {false, true}) {
        if (is_gone) siege.state.kingdom->objects.remove(camp);
        shown.look(siege.state, siege.host, {&camp, 1});
        ASSERT_EQ(shown.of(ObjectKind::camp).size(), 1);
        const MapObject& seen = *shown.find(camp);
        EXPECT_EQ(seen.at(), siege.place);
        EXPECT_EQ(seen.sub, "goblin_2"_id);
        EXPECT_EQ(seen.level, 2);
        siege.wait(0.1);
        shown.look(siege.state, siege.host, {});
    }
    EXPECT_FALSE(shown.find(camp));
}

TEST(armies_of_others, go_home_when_their_fight_has_been_seen) {
    WatchedSiege siege;
    siege.send_army();
    siege.wait(1 + MapArmies::OTHERS_LAG);
    EXPECT_EQ(siege.armies(), 1);
    siege.take_flag();
    siege.show_fight();
    siege.wait(4);
    EXPECT_EQ(siege.armies(), 0);
    siege.host.seen.clear();
    siege.wait(1);
    EXPECT_EQ(siege.armies(), 1);
}

/// The kingdom has decided both at once.
TEST(armies, go_home_when_each_fight_has_been_seen_also_beside_another) {
    WatchedSiege siege;
    const std::int64_t now = siege.state.now();
    for (const char* const march : {"m1", "m2"}) {
        const Vec2 place = siege.place + Vec2{0, siege.state.marches.empty() ? -4.0 : 4.0};
        siege.state.marches.push_back({.id = march,
                                       .phase = MarchPhase::back,
                                       .troops = {{Meadow::FOOT, 500}},
                                       .back_path = {place, siege.state.home_pos()},
                                       .back_start = now,
                                       .back_end = now + 1000});
        siege.state.reports.push_back(
            {.id = march,
             .time = now,
             .pos = place,
             .battle = BattleReport{.replay = Siege::replay(), .march = march, .live = true}});
    }
    for (const Report& report : siege.state.reports) siege.state.report_added(report);
    siege.wait(5);
    EXPECT_EQ(siege.armies(), 0);
    siege.wait(20);
    EXPECT_EQ(siege.armies(), 2);
}

}  // namespace
