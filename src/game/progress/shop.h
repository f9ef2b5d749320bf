#pragma once

#include "game/state.h"

struct ShopItem;

// A few things are sold for gems each day, others to each player.

namespace rules {

/// Today's, in the order in which they are shown.
std::vector<const ShopItem*> shop_offers(const GameState& state);
bool shop_bought(const GameState& state, ShopItemId id);

/// Why an item cannot be bought now; "" when it can.
std::string buy_block(const GameState& state, ShopItemId id);
ActionResult buy(GameState& state, ShopItemId id);

// A level that grows with logins and gems spent. It brings nothing but honour.
int vip_login(const GameState& state);
int vip_points(const GameState& state);
int vip_level(const GameState& state);

}  // namespace rules
