#pragma once

#include "battle/forces.h"
#include "game/state.h"

// Skill cards: each is owned once, grows by shards and mana, and works for the hero who wears it.

/// By rarity: "обычная карта".
inline constexpr std::array RARITY_NAME{"обычная", "редкая", "эпическая"};

inline constexpr int TOP_CARD_LEVEL = 5;

struct CardCost {
    int shards = 0;
    double mana = 0;
};

namespace rules {

/// A share in percent, "12" or "7,5".
std::string percent(double share);
/// What a card does at a level, in words.
std::string card_text(const SkillCard& card, int level);

bool has_card(const GameState& state, CardId card);
/// 0 for a card that the player does not have.
int card_level(const GameState& state, CardId card);
/// Nothing at the last level, and for a card that the player does not have.
std::optional<CardCost> card_upgrade_cost(const GameState& state, CardId card);

CardSlots card_slots(const GameState& state, HeroId hero);
/// How many of them are open; the first one always is.
int open_slots(const GameState& state, HeroId hero);
/// The hero who wears the card; empty when nobody does.
HeroId worn_by(const GameState& state, CardId card);

/// The cards that a hero brings into a battle; a second hero may bring fewer.
std::vector<BattleCard> battle_cards(const GameState& state, HeroId hero, bool second);
/// What his passive cards of one kind add up to.
double card_passive(const GameState& state, HeroId hero, CardKind kind);

/// Gives a card, or shards for one that the player has. Tells whether it was new.
bool give_card(GameState& state, CardId card);

// Why not; "" when it can be done.
std::string skill_equip_why(const GameState& state, HeroId hero, int slot, CardId card);
std::string skill_unequip_why(const GameState& state, HeroId hero, int slot);
std::string skill_upgrade_why(const GameState& state, CardId card);
std::string skill_book_why(const GameState& state, CardId card, int count);

/// Puts a card into a hero's slot, from wherever it was.
ActionResult skill_equip(GameState& state, HeroId hero, int slot, CardId card);
ActionResult skill_unequip(GameState& state, HeroId hero, int slot);
ActionResult skill_upgrade(GameState& state, CardId card);
/// Turns books into shards.
ActionResult skill_book(GameState& state, CardId card, int count);

}  // namespace rules
