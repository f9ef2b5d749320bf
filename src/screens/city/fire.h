#pragma once

#include <vector>

#include "kit/gfx_fire.h"
#include "screens/city/scenery.h"
#include "screens/city/taps.h"

/// The city burns after a fight at its wall: flames on two buildings and on the towers of the gate, and
/// columns of smoke behind the town hall.
class CityFire {
  public:
    explicit CityFire(CityLayers& layers);

    /// `left`: how many seconds the fire still has. `low`: for weak devices.
    void draw(std::span<const city::Standing> buildings, std::span<const CitySprite> gate_towers, double left,
              double t, bool low);

  private:
    void draw_smoke(std::span<const Gfx::FireSpot> roofs, double town_hall, double k, double t, bool low);

    Item& flames_;
    Item smoke_;
    std::vector<Gfx::FireSpot> spots_;
};

namespace city {

/// From 0 to 1: the last seconds burn down.
constexpr double fire_strength(double left) { return math::clamp(left / 15, 0, 1); }

/// The buildings that burn: two at most of those that stand.
std::vector<Gfx::FireSpot> burning_roofs(std::span<const Standing> buildings);

}  // namespace city
