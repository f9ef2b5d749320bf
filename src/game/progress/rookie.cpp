#include "game/progress/rookie.h"

#include "content/game.h"
#include "game/heroes/heroes.h"
#include "game/progress/rewards.h"

namespace {

/// Null for a day without tasks.
const RookieDay* day_of(int day) {
    const std::vector<RookieDay>& days = data().game.rookie_path.days;
    const bool is_one = day >= 1 && day <= std::min(rules::ROOKIE_DAYS, static_cast<int>(days.size()));
    return is_one ? &days[static_cast<std::size_t>(day - 1)] : nullptr;
}

}  // namespace

int rules::account_day(const GameState& state) {
    // A clock can have been set back since.
    return static_cast<int>(std::max<std::int64_t>(0, state.now() - state.created_at) / DAY_S) + 1;
}

bool rules::rookie_day_done(const GameState& state, int day) {
    const RookieDay* const tasks = day_of(day);
    return tasks && std::ranges::all_of(tasks->tasks, [&](const QuestTask& task) {
               return quest_progress(state, task).done();
           });
}

bool rules::can_claim_rookie(const GameState& state, int day) {
    return day <= account_day(state) && !rookie_claimed(state, day) && rookie_day_done(state, day);
}

int rules::rookie_ready(const GameState& state) {
    int ready = 0;
    for (int day = 1; day <= ROOKIE_DAYS; ++day) ready += can_claim_rookie(state, day);
    return ready;
}

bool rules::claim_rookie(GameState& state, int day) {
    if (!can_claim_rookie(state, day)) return false;
    state.call.after_ok([](const ActionResult&) {},
                        "Награда пути новичка не выдана: день уже получен или задания не выполнены");
    state.daily.rookie.add(day);
    give_reward(state, day_of(day)->reward);
    state.commit();
    return true;
}

HeroId rules::rookie_hero(const GameState& state) {
    const std::vector<RookieDay>& days = data().game.rookie_path.days;
    const RewardPart* const part = days.empty() ? nullptr : days.back().reward.find(RewardKind::hero);
    return part ? reward_hero_id(state, *part) : HeroId();
}
