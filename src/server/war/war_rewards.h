#pragma once

#include <array>

#include "content/rewards.h"

// What the end of the war brings, by place.

namespace war_rewards {

/// Everybody who has taken part, by the place of his camp.
const std::array<Reward, 3>& of_camps();
/// All members of the best alliances.
const std::array<Reward, 3>& of_alliances();
/// The best players.
const std::array<Reward, 3>& of_players();

}  // namespace war_rewards
