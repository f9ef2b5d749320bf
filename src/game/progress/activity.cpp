#include "game/progress/activity.h"

#include "content/game.h"

namespace {

void turn_day(GameState& state, std::size_t, std::int64_t) { rules::begin_day(state); }

}  // namespace

double rules::act_stat(const GameState& state, Id stat) {
    if (stat != "camps_all"_id) return state.stats.get(stat);
    return state.stats.get("camps_1"_id) + state.stats.get("camps_2"_id) + state.stats.get("camps_3"_id);
}

void rules::begin_day(GameState& state) {
    const Day today = state.today();
    if (state.daily.act && state.daily.act->day >= today) return;
    ActivityState day{.day = today};
    for (const ActivityTask& task : data().game.activity.tasks)
        day.base[task.stat] = act_stat(state, task.stat);
    state.daily.act = std::move(day);
}

void rules::offer_day(const GameState& state, NextEvent& next) {
    const std::int64_t day = state.daily.act ? state.daily.act->day.number + 1 : 0;
    next.offer(std::max(day * DAY_S, state.last_seen), turn_day);
}
