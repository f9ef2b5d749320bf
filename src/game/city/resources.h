#pragma once

#include "game/state.h"

// What a city owns, makes and pays with.

namespace rules {

/// Buildings that fill up with a resource until the player collects it.
inline const std::array<BuildingId, 4> PROD{"farm", "sawmill", "quarry", "mine"};
bool is_production(BuildingId key);

/// Share by which the player's race, alliance, holy sites and war change a value: 0.1 is 10 % more.
double race_bonus(const GameState& state, Bonus bonus);

bool can_afford(const GameState& state, const Resources& cost);
/// Takes a cost that `can_afford` has allowed.
void pay(GameState& state, const Resources& cost);
void add_res(GameState& state, const Resources& gain, double mult = 1);

/// What a production building makes in an hour, and how much it holds, at a level or at its own.
double prod_rate(const GameState& state, BuildingId key);
double prod_rate(const GameState& state, BuildingId key, int level);
double prod_capacity(const GameState& state, BuildingId key);
double prod_capacity(const GameState& state, BuildingId key, int level);

/// What waits in the building to be collected.
double stored(const GameState& state, BuildingId key, std::int64_t at);
inline double stored(const GameState& state, BuildingId key) { return stored(state, key, state.now()); }

/// Collects one building. Answers the amount, whole.
double collect(GameState& state, BuildingId key, bool silent);
void collect_all(GameState& state);

}  // namespace rules
