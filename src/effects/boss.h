#pragma once

#include <string_view>

#include "effects/squads.h"

/// A boss fights in a rhythm: it rests, threatens one of the squads, and strikes it.
inline constexpr double BOSS_CYCLE = 3;

/// Its picture at that time: 0 while it rests, 1 when it draws back, 2 when it strikes.
int boss_pose(double t);

/// Where it will strike, and how it does: a dragon breathes fire, all others beat the ground. `T` is its
/// centre, `size` that of its picture. Answers how strongly the ground trembles.
double draw_boss_hits(Item& item, Vec2 T, std::span<const BattleSquad> squads, double size, double t,
                      std::string_view sub);

/// Where it is in a dragon's picture of that size, seen from its centre.
Vec2 dragon_mouth(double size);
/// Fire that a dragon breathes, `age` seconds after it has begun.
void draw_breath(Item& item, Vec2 from, Vec2 to, double age);
