#pragma once

#include "content/buildings.h"
#include "game/events.h"
#include "game/state.h"

namespace rules {

// Buildings that rules know by name.
inline const BuildingId TOWN_HALL{"town_hall"}, ACADEMY{"academy"}, HOSPITAL{"hospital"}, WALL{"wall"};

/// 0 for a building that does not stand yet.
int building_level(const GameState& state, BuildingId key);
/// Whether the town hall is high enough for a building.
bool unlocked(const GameState& state, BuildingId key);

/// The building's running upgrade, or null.
const BuildEntry* building_queue_entry(const GameState& state, BuildingId key);

/// What the next level costs, and how many seconds it takes.
Resources build_cost(const GameState& state, BuildingId key);
std::int64_t build_time(const GameState& state, BuildingId key);

/// Why the next level cannot be started now; "" when it can.
std::string upgrade_block(const GameState& state, BuildingId key);

/// Which buildings at which levels the next level still waits for.
std::vector<Requirement> missing_requirements(const GameState& state, BuildingId key);

bool start_upgrade(GameState& state, BuildingId key);
void offer_builds(const GameState& state, NextEvent& next);

}  // namespace rules
