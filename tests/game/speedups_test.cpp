#include "game/city/speedups.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/city/buildings.h"

TEST(Speedups, shorten_any_queue) {
    City city;
    GameState& state = city.state;
    const std::int64_t now = state.now(), end = now + 7200;
    state.speedups = {{Speedup::min_5, 1}, {Speedup::min_15, 0}, {Speedup::min_60, 9}};
    EXPECT_EQ(rules::speedup_minutes(state), 5 + 540);
    state.build_queue = {{{now, end}, "farm", 2}};
    state.train_queue = {{{now, end}, "barracks", {TroopType::infantry, 1}, 10}};
    state.heal_queue = {{now, end}, {{{TroopType::archer, 2}, 5}}};
    state.research_queue = {{now, end}, "armor", 1};
    const std::pair<QueueKind, const char*> entries[] = {{QueueKind::build, "farm"},
                                                         {QueueKind::train, "barracks"},
                                                         {QueueKind::heal, ""},
                                                         {QueueKind::research, ""}};
    for (const auto& [kind, ref] : entries) {
        EXPECT_TRUE(rules::use_speedup(state, kind, BuildingId(ref), Speedup::min_60));
        EXPECT_EQ(rules::queue_ref(state, kind, BuildingId(ref))->end, end - 3600);
        EXPECT_FALSE(rules::use_speedup(state, kind, BuildingId(ref), Speedup::min_15)) << "there is none";
    }
    EXPECT_EQ(state.speedups.get(Speedup::min_60), 5);
    EXPECT_FALSE(rules::use_speedup(state, QueueKind::build, BuildingId("barracks"), Speedup::min_5));
    EXPECT_EQ(state.speedups.get(Speedup::min_5), 1) << "not used up for nothing";
}

TEST(Speedups, more_than_is_left_completes_at_once) {
    City city;
    GameState& state = city.state;
    state.speedups[Speedup::min_60] = 1;
    state.build_queue = {{{state.now(), state.now() + 600}, "farm", 2}};
    EXPECT_TRUE(rules::use_speedup(state, QueueKind::build, BuildingId("farm"), Speedup::min_60));
    EXPECT_EQ(rules::building_level(state, "farm"), 2);
    EXPECT_EQ(state.collected_at.get("farm"), state.now()) << "nobody harvests before he builds";
}

TEST(Speedups, the_last_seconds_are_free) {
    City city;
    GameState& state = city.state;
    const auto free_s = static_cast<std::int64_t>(data().game.free_finish_s);
    state.build_queue = {{{state.now(), state.now() + free_s + 1}, "farm", 2}};
    EXPECT_FALSE(rules::free_finish(state, "farm"));
    city.wait(1);
    EXPECT_TRUE(rules::free_finish(state, "farm"));
    EXPECT_TRUE(rules::free_finish(state, "farm")) << "a second tap comes too late for anything";
    EXPECT_EQ(rules::building_level(state, "farm"), 2);
}
