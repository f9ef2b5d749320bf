#pragma once

#include <set>
#include <string>

#include "engine/item.h"
#include "game/state.h"
#include "screens/city/plan.h"

/// Parts of the drawing that a developer has switched off.
using CityCut = std::set<std::string, std::less<>>;

/// The land under the city: grass, roads, the plaza, and the plots that wait for their buildings. It is
/// recorded when the player's state changes, and only shown in between.
class CityGround {
  public:
    explicit CityGround(Item& parent);

    /// `badges` gets the signs that tell what could be built: tents and walls must not hide them.
    void draw(const GameState& game, const CityPlan& plan, const CityCut& cut, Item& badges);

    Item item;

  private:
    Item land_{&item}, blobs_{&item}, roads_{&item}, plots_{&item};
};
