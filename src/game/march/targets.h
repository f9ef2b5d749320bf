#pragma once

#include "game/march/others.h"
#include "game/state.h"
#include "kingdom/map_object.h"

// What stands on the map, as the rules see it: what it is called, whether it is there, and who defends it.

namespace rules {

/// The object at which a march aims. Null for a mere cell, another player's march, and what has gone.
const MapObject* obj(const GameState& state, const MarchTarget& target);

std::string obj_name(const MapObject& object);
std::string obj_name(const FieldMarch& march);

/// Whether it is there to be fought, searched or gathered: neither beaten, nor explored, nor empty.
inline bool obj_alive(const MapObject& object) { return !object.is_waiting(); }

/// Whether somebody defends it, so that an army has to fight there.
bool fight_target(const MapObject& object);
/// Those who do.
Army obj_army(const GameState& state, const MapObject& object);

// The cities of computers. Each player meets them as his own deeds have left them.
double ai_power(const GameState& state, AiCityId city);
Army ai_garrison(const GameState& state, AiCityId city);
/// What can be plundered there.
double ai_resources(const GameState& state, AiCityId city);

/// How the report of a defence begins.
std::string_view defense_title(bool held, bool has_lost_loot);
/// Why attackers took nothing: they had no room for it, or all was hidden.
std::string loot_none(Race race, bool no_room = false);

}  // namespace rules
