/*
 * Sends an army to the target that the guide names for each map task, from many cities and for
 * many new games. all_tasks() gathers the tasks of the chapters and the rookie path,
 * is_done_on_the_map() picks those that need a march, and expect_ways() asks for target and deed
 * and sends the march. The tests differ only in the land: a settled kingdom shared by many cities,
 * or what a new game has by itself.
 */
#include <gtest/gtest.h>

#include "content/game.h"
#include "game/actions.h"
#include "game/march/deeds.h"
#include "game/new_game.h"
#include "game/progress/guidance.h"
#include "kingdom/settled_kingdom.h"
#include "nav/nav_grid.h"

// Everybody can do what chapters and the newcomers' path ask for, wherever he lives.

namespace {

// The pointers lead into data(), so they are good only until use_data() puts other tables in
// place.
std::vector<const QuestTask*> all_tasks() {
    std::vector<const QuestTask*> all;
    const auto add = [&](const std::vector<QuestTask>& tasks) {
        for (const QuestTask& task : tasks) all.push_back(&task);
    };
    for (const QuestChapter& chapter : data().quests.chapters) add(chapter.tasks);
    for (const RookieDay& day : data().game.rookie_path.days) add(day.tasks);
    return all;
}

bool is_done_on_the_map(const QuestTask& task) {
    constexpr std::array TYPES{TaskType::defeat_camp, TaskType::gathered, TaskType::ruins, TaskType::raid_ai,
                               TaskType::boss};
    return std::ranges::find(TYPES, task.type) != TYPES.end();
}

/// Sends an army wherever the guide leads.
void expect_ways(GameState& state) {
    const Army army{{{TroopType::infantry, 1}, 1000}};
    const HeroId hero = state.heroes.begin()->first;
    state.buildings["town_hall"] = 5;
    for (const QuestTask* const task : all_tasks()) {
        if (!is_done_on_the_map(*task)) continue;
        SCOPED_TRACE(task->text + ", " + std::string(name_of(state.race)));
        const MapObject* const target = state.kingdom->objects.find(rules::quest_target(state, *task).object);
        ASSERT_TRUE(target);
        const auto deed = rules::march_deed(state, *target);
        ASSERT_TRUE(deed);
        // Each march starts from the same point: the troops are put back and the last march is
        // dropped, so neither a missing army nor a busy hero can be the reason for a refusal.
        state.troops = army;
        const ActionResult sent =
            action::send_march(state, MarchTarget(target->id), army, OrNone<HeroId>(hero), deed->kind);
        EXPECT_TRUE(sent) << sent.text;
        state.marches.clear();
    }
}

struct Land {
    int side, map_v, players;
};

TEST(Targets, can_be_reached_from_every_city_while_all_gates_are_shut) {
    use_data(Data::load("data"));
    for (const Land& land : {Land{240, 1, 40}, Land{240, 2, 60}, Land{1200, 2, 800}}) {
        SCOPED_TRACE(std::to_string(land.side) + ", map " + std::to_string(land.map_v));
        SettledKingdom life(data().game.kingdom.seed, land.side, land.map_v);
        EXPECT_GT(life.settle(land.players), land.players / 2);
        life.live(SettledKingdom::DAY / 4);
        // The grid is built once the kingdom has been settled and lived in, and the cities tried
        // below share it. The clock is frozen at the kingdom's own time, so that both agree on
        // what is now.
        NavGrid grid(life.kingdom);
        GameClock clock;
        clock.freeze(static_cast<double>(life.now));
        const auto& cities = life.kingdom.objects.of(ObjectKind::player);
        // About twenty cities spread over the list are enough. With 45 the step is 2, which visits
        // 23. The step needs at least 20 cities, as a smaller number would make it 0.
        for (std::size_t i = 0; i < cities.size(); i += cities.size() / 20) {
            GameState state(clock);
            new_game(state, cities[i]->race, 1);
            state.settle_on(life.kingdom, grid);
            state.home_cell = cities[i]->at();
            state.uid = cities[i]->uid;
            state.ai = new_neighbours(life.kingdom.objects, state.now());
            expect_ways(state);
        }
    }
}

// No SettledKingdom here: ten seeds for each race, and the targets are looked up in the kingdom
// the state has after new_game().
TEST(Targets, can_be_reached_without_a_kingdom) {
    use_data(Data::load("data"));
    GameClock clock;
    for (const Race race : RACE_KEYS)
        for (int seed = 1; seed <= 10; ++seed) {
            GameState state(clock);
            new_game(state, race, seed);
            expect_ways(state);
        }
}

}  // namespace
