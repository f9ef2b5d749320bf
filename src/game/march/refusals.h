#pragma once

#include "game/state.h"

// Why the player's armies cannot go to a target, whether they leave the city or are out already. Answers are
// "" when nothing is in the way.

namespace rules {

/// It has gone, is empty for now, or has a shield.
std::string target_block(const GameState& state, const MarchTarget& target);

/// Nobody fights it with a single army, or this player does not.
std::string foe_block(const GameState& state, const MapObject& object, MarchKind kind);
/// The same for another player's march.
std::string field_block(const GameState& state, const MarchTarget& target, MarchKind kind);

/// So many soldiers more have no place in the garrison of a fort, a gate or a holy site.
std::string garrison_block(const MapObject& site, std::int64_t soldiers, std::int64_t now);
/// Too many carts are on their way already.
std::string cart_block(const GameState& state);

bool is_ally(const GameState& state, Id alliance);
bool is_on_map(const GameState& state, Vec2 point);

/// Who goes to fight or to scout a city gives up his own shield.
void give_up_shield(GameState& state, const MarchTarget& target, MarchKind kind);

}  // namespace rules
