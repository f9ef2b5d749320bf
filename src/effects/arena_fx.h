#pragma once

#include <string>

#include "effects/figures.h"
#include "engine/item.h"
#include "game/season/arena.h"

/// A fight in the arena, drawn over a whole screen: two sides march in from left and right, and fight squad
/// against squad. `sec` runs from the moment when the replay opens, and `rate` says how fast: below 1 a short
/// fight is shown slower. Any second can be drawn by itself.
namespace ArenaFx {

/// Seconds in which the sides march in, before the battle begins.
inline constexpr double LEAD = 2.4;

/// Begins to read its pictures, while the player still gets ready.
void read_ahead();

void draw(Item& item, Vec2 size, const ArenaReplay& rep, double sec, double rate = 1, bool fx_low = false);

/// The second of the battle that is shown.
double battle_t(const ArenaReplay& rep, double sec);
/// The second of the battle from which an event is seen.
double ev_t(const BattleEvent& event);

/// How much of the fight is left, as the player reads it: "0:19".
std::string clock(const ArenaReplay& rep, double sec, double rate = 1);
bool clock_shown(const ArenaReplay& rep, double sec, double rate = 1);

/// When the result may cover the fight.
double result_at(const ArenaReplay& rep, double rate = 1);

struct Squad {
    std::vector<int> idx;  ///< its groups
    double n0 = 0;
    TroopType type = TroopType::infantry;
};
std::vector<Squad> squads(const std::vector<ReplayGroup>& groups);

/// The centre of squad `i` of `n`.
Vec2 squad_pos(SideKey side, int i, int n, Vec2 size, double sec, TroopType type = TroopType::infantry);

}  // namespace ArenaFx
