/*
 * Checks where the player is led for a quest: to a building, to an object on the map, to a cell
 * for scouts, or to nothing but a message. The tests make a bare QuestTask, ask the rules for its
 * target and then change the state step by step, so that the best answer drops out and the next
 * one has to appear. The order of these steps is part of each test. City is enough for buildings
 * and the hospital, while Meadow brings a kingdom with objects.
 */
#include "game/progress/guidance.h"

#include <gtest/gtest.h>

#include "game/city/buildings.h"
#include "game/city/hospital.h"
#include "game/city/sight.h"
#include "kingdom/gates.h"
#include "meadow.h"

namespace {

using Place = QuestTarget::Place;

QuestTask task(
    TaskType type, std::function<void(QuestTask&)> shape = [](QuestTask&) {}) {
    QuestTask made;
    made.type = type;
    shape(made);
    return made;
}

QuestTask to_build(BuildingId key, int level) {
    return task(TaskType::building, [&](QuestTask& made) { made.key = key, made.level = level; });
}

TEST(Guidance, leads_to_what_has_to_be_built_first) {
    City city;
    city.state.buildings["town_hall"] = 2;
    // Wall and barracks are to be upgraded at the same time below, which takes more than one
    // queue.
    city.state.queues_max = 3;
    const QuestTask third = to_build("town_hall", 3);
    const QuestTarget wall = rules::quest_target(city.state, third);
    EXPECT_EQ(wall.building, "wall"_id);
    EXPECT_EQ(wall.step_level, 2);
    EXPECT_EQ(wall.toast, "Для «Ратуша 3» сначала нужно: Стена 2");

    ASSERT_TRUE(rules::start_upgrade(city.state, "wall"));
    // The wall is under way and needs nothing more from the player, so the next missing building
    // is named.
    EXPECT_EQ(rules::quest_target(city.state, third).toast, "Для «Ратуша 3» сначала нужно: Казармы 2");
    ASSERT_TRUE(rules::start_upgrade(city.state, "barracks"));
    const QuestTarget waits = rules::quest_target(city.state, third);
    EXPECT_EQ(waits.building, "town_hall"_id);
    // With both upgrades running there is nothing left to start: the target falls back to the town
    // hall itself, and a step level of 0 goes with a message about waiting.
    EXPECT_EQ(waits.step_level, 0);
    EXPECT_EQ(waits.toast, "Для «Ратуша 3» ждём: Стена 2 (строится), Казармы 2 (строится)");
}

TEST(Guidance, finds_the_nearest_place_where_a_task_can_be_done) {
    Meadow land;
    land.state.kingdom->objects.clear();
    const auto put = [&](ObjectKind kind, double away, const char* sub, int level) {
        return land.put(kind, land.beside_home(away, 0), [&](MapObject& object) {
            object.sub = Id(sub);
            object.level = level;
            object.left = 5000;
        });
    };
    const Id wood = put(ObjectKind::node, 5, "wood", 1), gold = put(ObjectKind::node, 20, "gold", 1);
    // This camp is nearer than the next one, 4 cells against 9, but of the wrong kind, so distance
    // alone would choose wrongly.
    put(ObjectKind::camp, 4, "goblin_1", 1);
    const Id first_camp = put(ObjectKind::camp, 9, "goblin_0", 1);

    const auto gathers = [](const char* what) {
        return task(TaskType::gathered, [&](QuestTask& made) { made.res = *ResourceChoice::parse(what); });
    };
    EXPECT_EQ(rules::quest_target(land.state, gathers("any")).object, wood);
    EXPECT_EQ(rules::quest_target(land.state, gathers("gold")).object, gold);
    EXPECT_EQ(rules::quest_target(land.state, gathers("mana")).place, Place::none);
    EXPECT_EQ(rules::quest_target(land.state, task(TaskType::defeat_camp)).object, first_camp)
        << "the first chapter has a camp of its own";
    land.state.kingdom->objects.change(first_camp, [](MapObject& object) { object.alive = false; });
    // The camp at 4 cells still stands and is still not offered in place of the fallen one.
    EXPECT_EQ(rules::quest_target(land.state, task(TaskType::defeat_camp)).place, Place::none);
}

TEST(Guidance, leads_behind_shut_gates_only_where_nothing_else_is_left) {
    Meadow land;
    GameState& state = land.state;
    MapObjects& objects = state.kingdom->objects;
    objects.clear();
    std::vector<MapObject> gates = gates::make(state.kingdom->terrain());
    // The gates are copied into the kingdom because their ids are needed again at the end of the
    // test.
    for (const MapObject& gate : gates) objects.put(gate);
    const auto put = [&](const char* city, Vec2 at) {
        return land.put(ObjectKind::ai, at, [&](MapObject& object) { object.sub = Id(city); });
    };
    const auto target = [&] { return rules::quest_target(state, task(TaskType::raid_ai)).object; };
    // This city lies behind the gates. As long as it is the only one, it is offered all the same.
    const Id inside = put("capital", {246, 171});
    EXPECT_EQ(target(), inside);
    const Id far = put("forge", land.beside_home(-160, 0));
    // An open way comes first, and among the cities outside the nearer one wins: 160 cells, then
    // 140.
    EXPECT_EQ(target(), far);
    const Id near = put("raider", land.beside_home(-140, 0));
    EXPECT_EQ(target(), near);

    state.ai["raider"].shield_until = state.now() + 3600;
    EXPECT_EQ(target(), far) << "nobody attacks what has a shield";
    state.ai["forge"].shield_until = state.now() + 3600;
    EXPECT_EQ(target(), near) << "shields end before gates open";
    state.alliance = "a";
    for (const MapObject& gate : gates)
        objects.change(gate.id, [](MapObject& object) { object.alliance = "a"; });
    // Now that its own alliance holds the gates, the city inside can be reached, and it is the one
    // without a shield.
    EXPECT_EQ(target(), inside);
}

TEST(Guidance, sends_scouts_where_none_are_going) {
    Meadow land;
    GameState& state = land.state;
    const std::optional<Vec2> first = rules::scout_cell(state);
    ASSERT_TRUE(first);
    EXPECT_FALSE(rules::is_revealed(state, *first));
    // The march is entered by hand, as all that matters here is that its target is taken.
    state.marches.push_back({.id = "m1", .kind = MarchKind::scout, .to = *first});
    const std::optional<Vec2> second = rules::scout_cell(state);
    ASSERT_TRUE(second);
    EXPECT_NE(*second, *first);
    // The second cell may not be nearer than the first, with one cell of tolerance.
    EXPECT_GE(second->distance(state.home_pos()) + 1, first->distance(state.home_pos()));

    // The whole map is open now, so no cell is left to propose. The message depends on the march,
    // which is why it is removed only after the first check.
    rules::reveal(state, state.home_pos(), 2000);
    EXPECT_EQ(rules::quest_target(state, task(TaskType::scout)).toast,
              "Разведчики в пути — задание засчитается, когда они дойдут");
    state.marches.clear();
    EXPECT_EQ(rules::quest_target(state, task(TaskType::scout)).toast,
              "Туман вокруг уже разведан — разведчики открыли всю карту");
}

TEST(Guidance, sends_scouts_only_where_they_can_go) {
    Meadow land;
    GameState& state = land.state;
    for (int i = 0; i < 100; ++i) {
        const std::optional<Vec2> cell = rules::scout_cell(state);
        ASSERT_TRUE(cell);
        // The real order is given instead of a check of the cell, so whatever would refuse a scout
        // shows up here, together with the place.
        const ActionResult sent = action::send_march(state, MarchTarget(), Army(), OrNone<HeroId>(),
                                                     MarchKind::scout, OrderPoint(*cell));
        EXPECT_TRUE(sent) << cell->x << ", " << cell->y << ": " << sent.text;
        state.marches.clear();
        // The ground is opened so that the search moves on; otherwise the same cell could come
        // back a hundred times.
        rules::reveal(state, *cell, 1);
    }
}

TEST(Guidance, a_full_hospital_comes_before_a_task_but_not_before_its_reward) {
    City city;
    GameState& state = city.state;
    state.buildings["hospital"] = 1;
    EXPECT_FALSE(rules::heal_quest_on(state));
    // The wounded are measured by the capacity from the rules, so the share stays at 0.9 if the
    // tables change.
    state.wounded = {{{TroopType::infantry, 1}, 0.9 * rules::hospital_capacity(state)}};
    EXPECT_TRUE(rules::heal_quest_on(state));
    // Town hall 2 fulfils the current quest. The wounded are still there, but the finished quest
    // now goes first.
    state.buildings["town_hall"] = 2;
    EXPECT_EQ(rules::current_quest(state)->id, "c1_th2"_id);
    EXPECT_FALSE(rules::heal_quest_on(state)) << "its reward waits";
}

}  // namespace
