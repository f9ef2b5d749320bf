#pragma once

#include "game/state.h"

// Which heroes a player has, and how shards make them whole and raise their stars.

/// By rarity: "эпического героя", "эпических героев".
inline constexpr std::array RARITY_OF{"обычного", "редкого", "эпического", "легендарного"};
inline constexpr std::array RARITY_OF_PL{"обычных", "редких", "эпических", "легендарных"};

/// What a player was told of a hero or shards that he got.
struct HeroGift {
    std::string text;
    bool was_full = false;  ///< the hero had all his stars, so that medals came instead
};

/// An owned hero as he counts: levels beyond those of the tables do nothing.
struct OwnHero {
    const Hero& row;
    const HeroRecord& record;
    int level, stars, skill;
};

namespace rules {

/// Nothing when the player does not have the hero, or the tables no longer do.
std::optional<OwnHero> own_hero(const GameState& state, HeroId id);

Rarity hero_rarity(HeroId id);
int hero_star_max(HeroId id);
/// 0 for a hero that the player does not have.
int hero_stars(const GameState& state, HeroId id);
/// Shards for the next star; -1 when there is none.
int hero_star_cost(const GameState& state, HeroId id);
/// The hero's own shards, also before the player has him.
int hero_sh(const GameState& state, HeroId id);
/// A free hero belongs to no people, and is not bought for tokens.
bool hero_free(HeroId id);
/// Shards, or medals, for a hero that comes again.
int hero_dup_shards();
/// From 0 to 5, which only an awakened hero reaches.
int personal_level(const GameState& state, HeroId id);

/// The hero that a part of a reward means for this player; empty when it means none.
HeroId reward_hero_id(const GameState& state, const RewardPart& part);

/// How many heroes can be unlocked or take a star now; a free chest counts as one more.
int heroes_ready(const GameState& state);

/// Whether the hero is out with a march.
bool hero_busy(const GameState& state, HeroId id);

/// Gives the player a hero at level 1. One that he has stays as it is.
void unlock_hero(GameState& state, HeroId id);
/// The same as a gift: a hero that he has brings shards.
HeroGift give_hero(GameState& state, HeroId id);
HeroGift give_hero_shards(GameState& state, HeroId id, int count);

// Why not; "" when it can be done.
std::string hero_star_why(const GameState& state, HeroId id);
std::string hero_unlock_why(const GameState& state, HeroId id);
std::string hero_exchange_why(const GameState& state, HeroId id, int count);
std::string hero_melt_why(const GameState& state, HeroId id, int count);

ActionResult hero_star(GameState& state, HeroId id);
/// Makes a hero of his shards.
ActionResult hero_unlock(GameState& state, HeroId id);
/// Turns shared tokens into shards of a hero.
ActionResult hero_exchange(GameState& state, HeroId id, int count);
/// Turns shards that no star needs any more into medals.
ActionResult hero_melt(GameState& state, HeroId id, int count);

/// Gives stars to heroes from before there were any.
void migrate_heroes(GameState& state);

}  // namespace rules
