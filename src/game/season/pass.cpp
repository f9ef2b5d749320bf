/*
 * Works out the season from the clock and the reward from the level, and passes claims on to the
 * world. Seasons count from the same `EPOCH` as the weekly events, so each begins together with a
 * week.
 */
#include "game/season/pass.h"

#include "game/season/events.h"
#include "game/state.h"

PassSeason pass::season_at(std::int64_t t) {
    const std::int64_t number = live::spans_at(t, SEASON);
    const std::int64_t start = live::EPOCH + number * SEASON;
    return {number, start, start + SEASON};
}

Reward pass::reward(int level) {
    switch (level) {
        case 30:
            return {{RewardKind::hero_any, 1}, {RewardKind::medal, 10}};
        case 20:
            return {{RewardKind::skin, Id("autumn")}, {RewardKind::medal, 6}, {RewardKind::speedup_60, 3}};
        case 10:
            return {{RewardKind::frame, Id("bronze")}, {RewardKind::medal, 4}, {RewardKind::speedup_60, 3}};
        default:
            break;
    }
    // Level 15 gives 1500 * 4 = 6000 gold. Tens must be handled before this, being multiples of
    // five too.
    if (level % 5 == 0) return {{RewardKind::gold, 1500.0 * (1 + level / 5)}, {RewardKind::speedup_60, 1}};
    constexpr std::array IN_TURN{RewardKind::food, RewardKind::wood, RewardKind::stone, RewardKind::mana};
    const RewardKind kind = IN_TURN.at(static_cast<std::size_t>(level) % IN_TURN.size());
    return {{kind, (kind == RewardKind::mana ? 600.0 : 3000.0) * (1 + level / 10)}};
}

bool rules::season_claim(GameState& state, int level) {
    // While predicting, the claim counts as granted and the world isn't asked.
    return state.mode == GameState::Mode::predicting || state.world->season_claim(state, level);
}
