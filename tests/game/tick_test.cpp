/*
 * Checks how rules::tick works off what is due: in which order, how much at once, and what happens
 * when a listener interferes. The tests write straight into the queues, let time pass and read the
 * news, the queue sizes or the signals. play() moves the clock and ticks, whereas wait() only
 * moves the clock and leaves the tick to the test.
 */
#include "game/tick.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/city/buildings.h"

namespace {

void build(City& city, BuildingId key, std::int64_t end) {
    city.state.build_queue.push_back({{end - 10, end}, key, 2});
    city.state.touch();
}

}  // namespace

// Archery ends at 49 and comes first, the farm at 51 and comes last. The four that end at 50 go by
// kind: building, training, healing, research.
TEST(Tick, what_ends_first_comes_first) {
    City city;
    GameState& state = city.state;
    const std::int64_t now = state.now();
    state.research_queue = {{now, now + 50}, "armor", 1};
    state.heal_queue = {{now, now + 50}, {{{TroopType::archer, 1}, 3}}};
    state.train_queue = {{{now, now + 50}, "barracks", {TroopType::infantry, 1}, 4},
                         {{now, now + 49}, "archery", {TroopType::archer, 1}, 5}};
    build(city, "farm", now + 51);
    build(city, "wall", now + 50);
    city.play(7 * 86400);
    std::string order;
    for (const std::string& text : city.news()) order += text.substr(0, text.find(':')) + ' ';
    EXPECT_EQ(order, "Обучено [done] Готово [built] Обучено [done] Госпиталь Исследование Готово [built] ");
    // The week passes in one go, yet the farm's harvest counts from the second it was finished,
    // not from the end of the week.
    EXPECT_EQ(state.collected_at.get("farm"), now + 51);
}

TEST(Tick, nothing_due_disturbs_nobody) {
    City city;
    build(city, "farm", city.state.now() + 100);
    int changes = 0;
    const Connection connection = city.state.changed.connect([&] { ++changes; });
    for (int second = 0; second < 99; ++second) city.play(1);
    EXPECT_EQ(changes, 0);
    EXPECT_EQ(city.state.last_seen, City::START + 99);
    city.play(1);
    EXPECT_EQ(changes, 1);
    city.wait(-50);
    EXPECT_EQ(city.state.now(), City::START + 100) << "time doesn't run back when the device's clock does";
}

// The listener ticks again from inside a tick. That call must do nothing, or the queue would
// shrink by more than one between two toasts.
TEST(Tick, a_tick_under_way_is_left_alone) {
    City city;
    GameState& state = city.state;
    for (const BuildingId key : {"farm", "wall", "quarry"}) build(city, key, state.now() + 10);
    std::vector<std::size_t> left;
    const Connection connection = state.toast.connect([&](const std::string&) {
        EXPECT_TRUE(rules::tick(state));
        left.push_back(state.build_queue.size());
    });
    city.play(10);
    EXPECT_EQ(left, (std::vector<std::size_t>{2, 1, 0}));
}

TEST(Tick, what_a_tick_sets_off_follows_in_the_same_one) {
    City city;
    const Connection connection = city.state.toast.connect([&](const std::string&) {
        // The wall is already overdue when it is queued. The level check keeps its own toast from
        // queueing it once more.
        if (city.state.build_queue.empty() && rules::building_level(city.state, "wall") < 2)
            build(city, "wall", static_cast<std::int64_t>(City::START) + 5);
    });
    build(city, "farm", city.state.now() + 10);
    city.play(10);
    EXPECT_EQ(rules::building_level(city.state, "wall"), 2);
}

TEST(Tick, a_budget_that_is_used_up_lets_everybody_have_his_turn) {
    City city;
    for (const BuildingId key : {"farm", "wall", "quarry"}) build(city, key, city.state.now() + 10);
    city.wait(10);
    EventBudget budget;
    for (const std::size_t left : {2, 1}) {
        // The time is over before the tick begins, yet one building is still finished. Otherwise a
        // busy kingdom would never get on. The answer false says that more is due.
        budget.start(0);
        EXPECT_FALSE(rules::tick(city.state, city.state.now(), &budget));
        EXPECT_EQ(city.state.build_queue.size(), left);
    }
    budget.start(clocks::steady() + 100);
    EXPECT_TRUE(rules::tick(city.state, city.state.now(), &budget));
    EXPECT_EQ(city.state.build_queue.size(), 0U);
}

TEST(Tick, very_much_waits_for_the_next_one) {
    City city;
    // One tick handles at most 500 events, so one of the 501 is left for the next.
    for (int i = 0; i < 501; ++i) build(city, "farm", city.state.now() + 1);
    city.play(1);
    EXPECT_EQ(city.state.build_queue.size(), 1U);
    rules::tick(city.state);
    EXPECT_EQ(city.state.build_queue.size(), 0U);
}
