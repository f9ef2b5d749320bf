#pragma once

#include <set>
#include <string>

#include "game/state.h"
#include "screens/city/plan.h"

/// Parts of the drawing that a developer has switched off.
using CityCut = std::set<std::string, std::less<>>;

/// The land under the city: grass, roads, the plaza, and the plots that wait for their buildings. It is
/// recorded when the player's state changes, and only shown in between.
class CityGround {
  public:
    explicit CityGround(Item& parent);

    void lay(const GameState& game, const CityPlan& plan);
    /// Draws it again with the player's present state.
    void draw(const GameState& game, const CityPlan& plan, const CityCut& cut);

    Item item;

  private:
    void draw_land(const GameState& game);
    void draw_roads();
    void draw_plaza(const Colour& tint);

    Item land, blobs, roads, plots;
    Texture grass, gravel, plaza;
};

namespace city {

/// Whether the town hall is high enough for the building.
bool unlocked(const GameState& game, BuildingId key);

}  // namespace city
