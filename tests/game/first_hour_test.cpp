#include <gtest/gtest.h>

#include "content/quests.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "game/city/speedups.h"
#include "game/city/troops.h"
#include "game/new_game.h"
#include "game/tick.h"

// The tables have to carry a newcomer through his first hour.

namespace {

constexpr double STEP = 5, MINUTE = 60;

/// Somebody who never looks away, wants the next town hall, and saves his speedups. Each camp or patch of fog
/// takes him three minutes.
class Newcomer {
    GameClock clock_;
    std::size_t chapter_ = 0;

  public:
    GameState state{clock_};

    explicit Newcomer(Race race) {
        clock_.freeze(1'800'000'000);
        new_game(state, race);
    }

    /// Some seconds of his life. Tells whether there was anything for him to do.
    bool play() {
        clock_.freeze(clock_.now() + STEP);
        rules::tick(state);
        int deeds = collect();
        deeds += finish();
        deeds += claim();
        deeds += build();
        deeds += train();
        return deeds > 0;
    }

    int town_hall() const { return rules::building_level(state, rules::TOWN_HALL); }

  private:
    /// Buildings show it when there is enough to be worth a tap.
    int collect() {
        int taps = 0;
        for (const BuildingId key : rules::PROD)
            if (rules::stored(state, key) >= std::max(30.0, 0.05 * rules::prod_capacity(state, key)))
                taps += rules::collect(state, key, true) > 0;
        return taps;
    }

    int finish() {
        int finished = 0;
        for (const BuildEntry& entry : std::vector(state.build_queue))
            finished += rules::free_finish(state, entry.key);
        return finished;
    }

    int claim() {
        const QuestChapter& chapter = data().quests.chapters.at(chapter_);
        int claimed = 0, open = 0;
        for (const QuestTask& task : chapter.tasks) {
            if (state.quest_claimed.get(task.id)) continue;
            if (!is_done(task)) {
                ++open;
                continue;
            }
            state.quest_claimed[task.id] = true;
            take(task.reward);
            ++claimed;
        }
        if (open == 0) {
            take(chapter.reward);
            ++chapter_;
        }
        return claimed;
    }

    bool is_done(const QuestTask& task) const {
        switch (task.type) {
            case TaskType::building:
                return rules::building_level(state, task.key) >= task.level;
            case TaskType::collect:
                return state.stats.get("collect") >= task.goal();
            case TaskType::trained:
                return state.stats.get("trained") >= task.goal();
            case TaskType::scout:
            case TaskType::defeat_camp:
                return clock_.now() - static_cast<double>(state.created_at) >= 3 * MINUTE * task.goal();
            default:
                return false;
        }
    }

    void take(const Reward& reward) {
        for (const RewardPart& part : reward) {
            if (const auto res = resource_of(part.kind)) state.resources[*res] += part.amount;
            if (part.kind == RewardKind::second_queue) state.queues_max = 2;
        }
    }

    /// The first building on the way to another one that can be started now.
    BuildingId first_towards(BuildingId goal) const {
        if (rules::upgrade_block(state, goal).empty()) return goal;
        for (const Requirement& need : rules::missing_requirements(state, goal))
            if (const BuildingId first = first_towards(need.key); !first.empty()) return first;
        return {};
    }

    /// While the way to the town hall has to wait, the quickest of the others is built.
    BuildingId next_building() const {
        BuildingId next = first_towards(rules::TOWN_HALL);
        if (!next.empty()) return next;
        for (const Building& building : data().buildings)
            if (rules::upgrade_block(state, building.id).empty() &&
                (next.empty() || rules::build_time(state, building.id) < rules::build_time(state, next)))
                next = building.id;
        return next;
    }

    int build() {
        const BuildingId next = next_building();
        return !next.empty() && rules::start_upgrade(state, next);
    }

    /// Half of what he has may go into soldiers.
    int train() {
        constexpr int SMALLEST = 20;
        int n = rules::train_batch_max(state, TroopType::infantry);
        for (const auto& [res, each] : rules::train_cost(state, TroopType::infantry, 1, 1))
            n = std::min(n, math::to_int(state.resources.get(res) / 2 / each));
        return n >= SMALLEST && rules::start_train(state, TroopType::infantry, 1, n);
    }
};

}  // namespace

TEST(FirstHour, never_leaves_a_newcomer_waiting) {
    use_data(Data::load("data"));
    for (const Race race : RACE_KEYS) {
        SCOPED_TRACE(name_of(race));
        Newcomer player(race);
        double waited = 0, longest = 0;
        auto play_until = [&, played = 0.0](double time) mutable {
            for (; played < time; played += STEP) {
                waited = player.play() ? 0 : waited + STEP;
                longest = std::max(longest, waited);
            }
        };
        play_until(12 * MINUTE);
        EXPECT_GE(player.town_hall(), 3);
        play_until(20 * MINUTE);
        EXPECT_LE(longest, 3 * MINUTE);
        play_until(30 * MINUTE);
        EXPECT_EQ(player.state.queues_max, 2);
        play_until(70 * MINUTE);
        EXPECT_GE(player.town_hall(), 4);
    }
}
