#pragma once

#include "server/realm.h"

// The lands of strife, where the war of kingdoms is fought: six shrines around an altar, a fort for each
// camp, and the cities of those who have come.

namespace war_map {

/// The land of a season, with nothing on it.
std::unique_ptr<Land> land(std::int64_t seed);
/// Puts the holy places and the forts onto it.
void found(Kingdom& land, std::int64_t now);

/// The fort of a camp, or null.
const MapObject* fort(const Kingdom& land, Id camp);

/// The free place for a city that is nearest to its camp's fort; nothing when the land is full. What is in
/// use has to stay where it is.
std::optional<Vec2> city_place(const Realm& realm, Id camp);
/// Moves out of the way of a new city what stands there, or takes it off the map.
void make_room(Kingdom& land, Vec2 city);

}  // namespace war_map
