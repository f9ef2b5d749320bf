#pragma once

#include "effects/signs.h"

/// The ground over which skills act, around the battle's centre `T`.
void draw_areas(Item& item, Vec2 T, const BattleView& view, double px);

/// The light on those whom such a skill has just hit.
void draw_area_hits(Item& item, Vec2 T, const BattleView& view, double px);

/// What it has done to each of them.
std::vector<BattleSigns::Hit> area_hits(Vec2 T, const BattleView& view);
