#pragma once

#include "battle/forces.h"
#include "game/events.h"
#include "game/state.h"

// The city's wall. A lost defence damages it and sets the city on fire; while that burns the wall crumbles,
// and afterwards it slowly grows again. All of it follows from one small record, so that no second has to
// touch it.

/// The wall as the player sees it.
struct WallView {
    double durability = 0, max = 0;
    double burns_for = 0;  ///< seconds; 0: there is no fire

    bool burning() const { return burns_for > 0; }
    bool full() const { return !burning() && durability >= max; }
};

/// What an attack did to a wall.
struct WallHit {
    int hit = 0, left = 0, max = 0;
    int burn_min = 0;

    /// "Стена −300 (осталось 700 из 1000), город горит 20 мин".
    std::string line() const;
};

namespace rules {

/// Of a new wall of that level.
double wall_dur(int level);
double wall_max(const GameState& state);
/// What a wall of that strength loses in a minute of fire.
double wall_burn_min(double max);

/// The durability of any city's wall at a second, from what is known of it.
double wall_at(const WallState& wall, double max, double at);
double wall_now(const GameState& state);
bool wall_burning(const GameState& state, double at);
WallView wall_view(const WallState& wall, double max, double at);

/// Soldiers who have won storm the wall. `bonus`: how much better their siege troops are against it. The fire
/// starts at `start`, which may come later than the hit at `t`; `from` is the attacker's home.
WallHit wall_hit(GameState& state, const std::vector<BattleGroup>& attackers, double bonus, std::int64_t t,
                 std::int64_t start, std::optional<Vec2> from = {});

/// A new level makes the wall stronger by what its maximum has grown. `max_before` is that of the old level.
void wall_grow(GameState& state, double max_before, std::int64_t t);

/// The second in which fire brings it down, if nobody puts it out.
std::optional<std::int64_t> wall_falls_at(const GameState& state);
/// A burning wall can fall, and a wall becomes whole again.
void offer_wall(const GameState& state, NextEvent& next);

std::string extinguish_block(const GameState& state);
/// Puts out the fire, for gems.
ActionResult extinguish(GameState& state);

/// How many seconds before an attack arrives the player is warned, and how much he is then told of it: from 1
/// who sends it, from 2 how many soldiers, from 3 their hero, and from 4 exact numbers.
double alert_s(const GameState& state);
int alert_intel(const GameState& state);

}  // namespace rules
