#pragma once

#include <cstdint>

#include "content/rewards.h"
#include "game/progress/day.h"

struct GameState;

// The season's pass: whoever plays opens its levels, and takes the reward of each once. The clock alone says
// which season it is.

struct PassSeason {
    std::int64_t number = 0;  ///< players see one more
    std::int64_t start = 0, end = 0;
};

namespace pass {

inline constexpr std::int64_t SEASON = 28 * DAY_S;
inline constexpr int LEVELS = 30;
inline constexpr std::int64_t POINTS_PER_LEVEL = 100;
inline constexpr std::int64_t POINTS_PER_WIN = 5;

PassSeason season_at(std::int64_t t);
/// The points that open a level, from 1 on.
constexpr std::int64_t points_for(int level) { return level * POINTS_PER_LEVEL; }
Reward reward(int level);

}  // namespace pass

namespace rules {

/// Takes the reward of a level. Only the kingdom knows who has reached it: what is tried on a client changes
/// nothing, and a game without a kingdom has no pass.
bool season_claim(GameState& state, int level);

}  // namespace rules
