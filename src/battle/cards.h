#pragma once

#include "base/random.h"
#include "battle/state.h"

// Skill cards, which change a battle from its start, a hero's casts, or fire by themselves.
namespace battle {

/// Newcomers take their place, from these on: the weaker card of a family falls silent, passive cards act.
void set_up_cards(BattleState& st, SideKey side, std::size_t first_hero, std::size_t first_group);

/// The hero's passive card of that kind, unless it is silenced.
BattleCard* active_card(BattleHero& hero, CardKind kind);

void fire_cards(BattleState& st, SideKey side, Random& draws);
void fire_after_skill(BattleState& st, SideKey side, std::size_t hero, Random& draws);

}  // namespace battle
