#pragma once

#include "game/events.h"
#include "game/state.h"

// How soldiers are trained: each type in its building, one batch at a time.

namespace rules {

BuildingId troop_building(TroopType type);

/// The open tiers of a type, from 1 on.
std::vector<int> tiers_available(const GameState& state, TroopType type);
/// Why a tier is closed; "" when it is open.
std::string tier_block(const GameState& state, TroopType type, int tier);

Resources train_cost(const GameState& state, TroopType type, int tier, double n);
std::int64_t train_time(const GameState& state, TroopType type, int tier, int n);
int train_batch_max(const GameState& state, TroopType type);

/// What the building trains, or null.
const TrainEntry* train_entry(const GameState& state, BuildingId building);

/// Why a batch cannot be started now; "" when it can.
std::string train_block(const GameState& state, TroopType type, int tier, int n);
bool start_train(GameState& state, TroopType type, int tier, int n);
void offer_training(const GameState& state, NextEvent& next);

/// The whole soldiers of an army.
std::int64_t troops_total(const Army& army);
void add_to(Army& army, const Army& more);

}  // namespace rules
