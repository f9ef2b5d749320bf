#pragma once

#include "game/city/speedup_plan.h"
#include "game/queues.h"

struct GameState;

/// How speedups are told to the player.
namespace speedups {

/// The smallest first, as the player reads them.
inline constexpr std::array SIZES{Speedup::min_5, Speedup::min_15, Speedup::min_60};

/// "1 × 60 мин + 2 × 5 мин", which never breaks within a part.
std::string plan_text(const SpeedupPlan& plan);
/// What a plan does to work that has so many seconds left: "2 × 15 мин, 1 × 5 мин — закончить сейчас".
std::string quick_text(const SpeedupPlan& plan, double seconds_left);

/// That some work is done: "Готово: Ферма, 3 ур.". Without the building it only says what kind.
std::string done_text(const GameState& game, QueueKind kind, BuildingId ref = {});

/// Why there is nothing to use of a size; "" when there is.
std::string lack(const GameState& game, Speedup size);

}  // namespace speedups
