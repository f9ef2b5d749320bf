#pragma once

#include "game/state.h"

// Heroes are drawn from chests, and skill cards in the skill hall. A draw follows from a salt, the player,
// the chest and its number, and from the heroes whom he has: who knows the salt can repeat it. The salt
// itself is told to nobody.

/// What several chests brought together.
struct SummonSummary {
    HeroId new_hero;  ///< the first one
    int medals = 0;
    OrderedMap<HeroId, int> shards;
    Reward items;
    bool guaranteed = false;  ///< some of it was sure to come
};

namespace rules {

/// A number from 0 to just below 1. `pool` is the chest's name, or "skill"; `tag` tells several numbers of
/// one draw apart.
double roll(std::string_view salt, std::string_view uid, std::string_view pool, int n,
            std::string_view tag = {});
/// What the player's numbers follow from. Empty when nothing can be drawn: a kingdom's player has a secret of
/// his own, or none.
std::string summon_salt(GameState& state);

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

/// The same for cards; `got` is a list of `CardRow`. From ten on, `count` means ten.
std::string skill_summon_why(const GameState& state, int count, bool free);
ActionResult skill_summon(GameState& state, int count, bool free);
/// Whether the day's free card waits.
bool free_today(const GameState& state);

/// Draws what the player's next chest holds, or his next card, and counts it, but gives him nothing yet.
SummonRow draw_chest(GameState& state, std::string_view salt, Chest chest);
CardId draw_card(GameState& state, std::string_view salt);

/// Brings older counts into the form of today, and starts the wait for the next free silver chest where it
/// does not run yet.
void settle_summons(GameState& state);

}  // namespace rules
