#pragma once

#include "game/march/others.h"
#include "game/march/report.h"
#include "game/state.h"

// A raid on the city is decided in an instant, but the player watches it for up to 40 seconds. Until then
// nothing on his screen may tell how it ends.

/// What is shown of the city. While a fight at the wall lasts, it is what was there before.
struct HudView {
    Resources resources;
    std::int64_t shield_until = 0;
    WallState wall;
    double wounded = 0;
    bool held = false;  ///< a fight is being shown
};

/// The player's soldiers who are seen fighting at his wall.
struct WallSoldiers {
    std::int64_t now = 0, before = 0;
    std::int64_t wounded = 0;  ///< by these fights, which nobody knows yet
};

namespace rules {

/// `shown` is how many wounded the player sees meanwhile.
WallSoldiers wall_soldiers(const GameState& state, std::span<const FightView> fights, double shown);

/// Shortens the replay of a fight at the wall, and holds its report back until that has been seen.
void wall_hold(Report& report, std::int64_t t);

/// Until when a fight at the wall is shown, or 0. `fights` are those that the kingdom shows to the player.
double wall_hold_end(const GameState& state, std::span<const FightView> fights = {});
/// The end of the last fight at a player's wall that still runs at that time, or 0.
double wall_end_of(std::span<const FightView> fights, Id uid, double at);

bool wall_fight_now(const GameState& state);

}  // namespace rules

/// Remembers what was shown before a fight, and goes on showing it. The client has one, which looks at the
/// player's state in every frame.
class ShownCity {
  public:
    const HudView& look(const GameState& state, std::span<const FightView> fights = {});

  private:
    HudView view_;
    bool is_known_ = false;
    std::vector<std::int64_t> arrivals_;  ///< of raids that were on their way, until a while after
};
