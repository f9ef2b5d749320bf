#pragma once

#include "effects/battle_view.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/march/others.h"
#include "mapview/land.h"

// Fights on the map as battles to be drawn. A view refers to what it was made of.

namespace battle_views {

/// The player's own fight, played up to the present; `figures` are those that its squad shows, 0 for as many
/// as usual.
BattleView running(const MapLand& land, const Fight& fight, double now, int figures = 0);
/// A report's fight, some seconds after its beginning. The report has a replay.
BattleView former(const MapLand& land, const Report& report, double seconds, double zoom);
BattleView of_others(const MapLand& land, const FightView& fight, double now, double zoom);

/// Fights of others are seen a little later than they happen, since news of them take their time; those at
/// walls are known in advance.
double seconds_of(const FightView& fight, double now);

/// The same fights in the open field. "[ЛИС] Мира · Эдгар"
void in_field(BattleView& view, const MapLand& land, const Fight& fight);
void in_field(BattleView& view, const MapLand& land, const FightView& fight);
std::string who_line(std::string_view tag, std::string_view player, std::string_view hero);

}  // namespace battle_views
