#include "game/progress/login.h"

#include "content/game.h"
#include "game/progress/rewards.h"
#include "game/progress/shop.h"

bool rules::daily_available(const GameState& state) { return state.daily.last < state.today(); }

int rules::streak_now(const GameState& state) {
    return state.daily.last.number >= state.today().number - 1 ? state.daily.streak : 0;
}

int rules::daily_index(const GameState& state) {
    return streak_now(state) % static_cast<int>(data().game.daily.size());
}

bool rules::claim_daily(GameState& state) {
    constexpr int VIP_POINTS = 10;
    if (!daily_available(state)) return false;
    state.call.after_ok([](const ActionResult&) {}, "Награда за вход уже получена сегодня");
    const Reward& reward = data().game.daily[static_cast<std::size_t>(daily_index(state))];
    state.daily.vip = vip_login(state) + VIP_POINTS;
    state.daily.streak = streak_now(state) + 1;
    state.daily.last = state.today();
    give_reward(state, reward);
    state.commit();
    return true;
}
