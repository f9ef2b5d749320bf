#include <gtest/gtest.h>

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
