#pragma once

#include "game/state.h"

// Heroes come out of chests, which open for keys, and now and then for nothing.

/// What several chests brought together.
struct SummonSummary {
    HeroId new_hero;  ///< the first one
    int medals = 0;
    OrderedMap<HeroId, int> shards;
    Reward items;
    bool guaranteed = false;  ///< some of it was sure to come
};

namespace rules {

/// Whether a free chest waits, and when the next one comes.
bool summon_free(const GameState& state, Chest chest);
std::int64_t summon_free_at(const GameState& state, Chest chest);

// Chests until the sure gift, the one that brings it included.
int summon_silver_left(const GameState& state);
int summon_epic_left(const GameState& state);
int summon_leg_left(const GameState& state);

/// Why so many chests cannot be opened now; "" when they can.
std::string summon_why(const GameState& state, Chest chest, int count);
/// Opens chests. The answer's `got` is a list of `SummonRow`.
ActionResult summon(GameState& state, Chest chest, int count);
SummonSummary summon_summary(const std::vector<SummonRow>& rows);

/// Draws what the player's next chest holds and counts it, but gives him nothing yet. Those heroes whom he
/// lacks come more often.
SummonRow draw_chest(GameState& state, std::string_view salt, Chest chest);

/// Brings older counts into the form of today, and starts the wait for the next free silver chest where it
/// does not run yet.
void settle_summons(GameState& state);

}  // namespace rules
