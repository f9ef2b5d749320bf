#pragma once

#include <string>

#include "content/kinds.h"
#include "engine/item.h"

// What stands over or for armies on the map. `scale` is `MapLabels::army_scale`, `t` the map's clock.

/// A waving banner beside an army that stands at `at`.
void draw_banner(Item& item, Vec2 at, const Colour& side, double scale, double t);
/// How many armies of allies are in a city.
void draw_reinforcements(Item& item, Vec2 at, int count, double scale);
/// Nothing for a race without one.
void draw_cart(Item& item, Vec2 at, Race race, bool to_the_left, double t);
void draw_scouts(Item& item, Vec2 at, const Colour& side);

/// Behind the soldiers of an army of several players: " бойцов · 3 участника".
std::string rally_tail(int members);
