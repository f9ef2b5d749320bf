#pragma once

#include <vector>

#include "screens/city/plan.h"
#include "screens/city/sprite.h"

/// What the city's pictures stand on and cover, from the lowest up.
struct CityLayers {
    explicit CityLayers(Item& parent);

    Item water, shadows, life;
    Item sorted;  ///< what stands lower on the screen covers what stands higher
    Item badges, effects;
};

/// All that stands in and around a city whatever the player builds: trees and things, the wall with its
/// towers and guards, the moat with its bridge.
class CityScenery {
  public:
    CityScenery(CityLayers& layers, const CityPlan& plan, Race race);

    std::vector<CitySprite> gate_towers;

  private:
    void add(const CityPlan::Prop& prop);
    void add_wall(const CityPlan::WallPiece& piece);
    CitySprite& add_tower(std::vector<CitySprite>& to, Vec2 at);
    void add_flag(CitySprite& tower);
    void dig_moat();
    Texture of_race(const std::string& name) const;

    CityLayers& layers_;
    Race race_;
    Colour flag_colour_;
    std::vector<CitySprite> sprites_;
    std::vector<Item> others_;
};

namespace city {

/// The middle of the moat, all the way round.
std::array<Vec2, 5> moat_line();
void draw_bridge(Item& item);

}  // namespace city
