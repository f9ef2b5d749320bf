/*
 * Measures the day's tasks as the difference between lasting counters and a snapshot taken when
 * the day began, then turns finished tasks into points and points into chests. `begin_day` takes
 * the snapshot and must have run before a chest is marked as opened; the reading functions cope
 * with a stale or absent record by treating the day as not begun. A login streak enlarges what
 * chests hold, but not the points.
 */
#include "game/progress/activity.h"

#include "content/game.h"
#include "game/progress/login.h"
#include "game/progress/rewards.h"

namespace {

void turn_day(GameState& state, std::size_t, std::int64_t) { rules::begin_day(state); }

/// Hours and medals are no more on a good day.
bool grows(RewardKind kind) { return kind != RewardKind::medal && !speedup_of(kind); }

}  // namespace

double rules::act_stat(const GameState& state, Counter stat) {
    // `camps_all` is not read from the stats but summed from the three camp counters.
    if (stat != Counter::camps_all) return state.stats.get(stat);
    return state.stats.get(Counter::camps_1) + state.stats.get(Counter::camps_2) +
           state.stats.get(Counter::camps_3);
}

void rules::begin_day(GameState& state) {
    const Day today = state.today();
    // A stored day ahead of today also counts as begun, so the snapshot isn't taken anew and
    // opened chests stay opened.
    if (state.daily.activity && state.daily.activity->day >= today) return;
    ActivityState day{.day = today};
    for (const ActivityTask& task : data().game.activity.tasks)
        day.base[task.stat] = act_stat(state, task.stat);
    state.daily.activity = std::move(day);
}

void rules::offer_day(const GameState& state, NextEvent& next) {
    // The next day begins at (number + 1) * 86400: day 20000 ends at 1728086400. Without a record
    // the time is 0, which `last_seen` then lifts, so the turn is offered without waiting for
    // midnight.
    const std::int64_t day = state.daily.activity ? state.daily.activity->day.number + 1 : 0;
    next.offer(std::max(day * DAY_S, state.last_seen), turn_day);
}

std::pair<double, double> rules::activity_progress(const GameState& state, const ActivityTask& task) {
    const bool has_begun = state.daily.activity && state.daily.activity->day >= state.today();
    const double now = act_stat(state, task.stat);
    // Before the day has begun, the base equals the counter and progress is 0. Otherwise a base of
    // 12 and a counter of 17 make 5, which a task that needs 3 shows as 3.
    const double base = has_begun ? state.daily.activity->base.get(task.stat) : now;
    return {math::clamp(now - base, 0, task.need), task.need};
}

int rules::activity_points(const GameState& state) {
    int points = 0;
    // Progress is clamped to the need, so `have` reaches `need` exactly when the task is done;
    // there are no points for a part of it.
    for (const ActivityTask& task : data().game.activity.tasks)
        if (const auto [have, need] = activity_progress(state, task); have >= need) points += task.pts;
    return std::min(points, MOST_POINTS);
}

double rules::activity_mult(const GameState& state) {
    const ActivityRules& activity = data().game.activity;
    // Days beyond `streak_max` add nothing: with a bonus of 0.05 and a maximum of 10, a streak of
    // 14 gives 1.5.
    return 1 + activity.streak_bonus * std::min(streak_now(state), activity.streak_max);
}

Reward rules::activity_reward(const GameState& state, int chest) {
    const double more = activity_mult(state);
    Reward reward;
    // `at` throws for a chest outside the table; `claim_activity` comes here only after
    // `can_open_chest` has checked the number.
    for (const RewardPart& part : data().game.activity.chests.at(static_cast<std::size_t>(chest)).reward)
        reward.add(part.kind, grows(part.kind) ? math::round(part.amount * more) : part.amount);
    return reward;
}

bool rules::can_open_chest(const GameState& state, int chest) {
    const std::vector<ActivityChest>& chests = data().game.activity.chests;
    if (chest < 0 || chest >= std::ssize(chests)) return false;
    // Chests opened on an earlier day don't count, as their record is only replaced when the new
    // day begins.
    const bool is_open = state.daily.activity && state.daily.activity->day >= state.today() &&
                         state.daily.activity->opened.has(chest);
    return !is_open && activity_points(state) >= chests[static_cast<std::size_t>(chest)].at;
}

int rules::activity_ready(const GameState& state) {
    int ready = 0;
    for (int i = 0; i < std::ssize(data().game.activity.chests); ++i) ready += can_open_chest(state, i);
    return ready;
}

ActionResult rules::claim_activity(GameState& state, int chest) {
    // Ensures that there is a record of today, which the marking of the chest below dereferences,
    // and that it doesn't hold yesterday's opened chests.
    begin_day(state);
    if (!can_open_chest(state, chest)) return ActionResult::refused();
    state.call.after_ok([](const ActionResult&) {},
                        "Сундук не выдан: сервер считает его уже открытым или очков дел дня меньше");
    const Reward reward = activity_reward(state, chest);
    state.daily.activity->opened.add(chest);
    give_reward(state, reward);
    state.commit();
    return {.got = {json::text(reward, Form::wire)}};
}
