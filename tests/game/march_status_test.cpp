#include <gtest/gtest.h>

#include "game/march/battle_report.h"
#include "game/march/status.h"
#include "game/world.h"
#include "meadow.h"

TEST(MarchStatus, tells_what_an_army_does) {
    Meadow land;
    const Id node = land.put(ObjectKind::node, land.beside_home(20, 0), [](MapObject& object) {
        object.level = 1;
        object.sub = "food";
        object.left = 8000;
    });
    const Id gatherers = land.send(node, MarchKind::gather);
    const std::string out = rules::march_status_full(land.state, land.march(gatherers));
    EXPECT_TRUE(out.starts_with("Идёт на сбор → Еда, точка 1 ур., ур. 1 · ")) << out;

    land.arrive(gatherers);
    land.play(10);
    const std::string at_work = rules::march_status_full(land.state, land.march(gatherers));
    EXPECT_TRUE(at_work.starts_with("Сбор · ")) << at_work;
    EXPECT_NE(at_work.find(" · собрано "), at_work.npos) << at_work;
    EXPECT_TRUE(at_work.ends_with(" еды")) << at_work;

    action::halt(land.state, gatherers);
    EXPECT_TRUE(rules::march_status(land.state, land.march(gatherers)).starts_with("Стоит · "));
    land.march(gatherers).battle_at = land.state.now() - 3;
    EXPECT_EQ(rules::march_status(land.state, land.march(gatherers)), "Победа · стоит");

    for (const MarchPhase phase : {MarchPhase::work, MarchPhase::rally, MarchPhase::srv}) {
        March army{.phase = phase, .battle_at = land.state.now() - 3};
        EXPECT_EQ(rules::march_status(land.state, army), "Бой!") << name_of(phase);
        army.battle_at -= 2;
        EXPECT_NE(rules::march_status(land.state, army), "Бой!") << name_of(phase);
    }

    struct Allies : World {
        std::optional<Rally> rally(Id id) const override {
            return id == "r1"_id ? std::optional(Rally{"Рагнар", launch_at}) : std::nullopt;
        }
        std::int64_t launch_at = 0;
    } allies;
    allies.launch_at = land.state.now() + 299;
    land.state.world = &allies;
    March waiting{.kind = MarchKind::rally_join, .phase = MarchPhase::idle, .rally = "r1"};
    EXPECT_EQ(rules::march_status_full(land.state, waiting), "В сборе: Рагнар · выход 4:59");
    waiting.rally = "r2";
    EXPECT_EQ(rules::march_status(land.state, waiting), "В сборе · ждёт выхода");

    ASSERT_TRUE(
        action::redirect(land.state, gatherers, MarchTarget(), MarchKind::move, land.beside_home(-20, 5)));
    const std::string moving = rules::march_status_full(land.state, land.march(gatherers));
    EXPECT_TRUE(moving.starts_with("Марш → клетка 180, 65 · ")) << moving;
}

TEST(MarchStatus, tells_nothing_of_a_fight_that_its_player_still_watches) {
    Meadow land;
    const std::int64_t now = land.state.now();
    land.state.marches = {{.id = "m1",
                           .phase = MarchPhase::back,
                           .troops = {{Meadow::FOOT, 550}},
                           .initial = 800,
                           .back_path = {land.beside_home(20, 0), land.beside_home(2, 0)},
                           .back_start = now,
                           .back_end = now + 100}};
    BattleReport battle{.march = "m1", .live = true};
    for (const double left : {900, 700, 600}) battle.replay.frames.push_back({.troops_a = left});
    land.state.reports = {{.id = "r1", .time = now, .battle = std::move(battle)}};

    const March& army = land.march("m1");
    EXPECT_EQ(rules::soldiers_now(land.state, army), 800) << "the others are an ally's";
    land.play(1);
    EXPECT_EQ(rules::shown_phase(land.state, army), MarchPhase::fight);
    EXPECT_EQ(rules::shown_pos(land.state, army), land.beside_home(20, 0));
    EXPECT_EQ(rules::march_status(land.state, army), "Бой!");
    EXPECT_EQ(rules::soldiers_now(land.state, army), 700);
    land.play(2);
    EXPECT_TRUE(rules::march_status(land.state, army).starts_with("Возвращается · "));
    EXPECT_LT(rules::shown_pos(land.state, army).x, land.beside_home(20, 0).x);
    EXPECT_EQ(rules::soldiers_now(land.state, army), 550);
}
