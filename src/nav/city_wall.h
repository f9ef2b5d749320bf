#pragma once

#include "kingdom/kingdom.h"

/// The picture of a city on the map, as far as marches that stand at its wall need it.
struct CityPicture {
    Vec2 at;  ///< the city's cell
    Race race = Race::humans;
    Rect rect;  ///< around `at`
};

/// Squads leave a city and come home at its wall: there they stand with their feet on the foot of the wall,
/// as the picture shows it.
namespace city_wall {

/// The city at that place, as a player sees it whose own city is `home`.
CityPicture city_spr_at(const Kingdom& kingdom, Vec2 city, std::optional<Vec2> home, Race race);

/// Where a squad stands with its feet.
Vec2 feet_of(Vec2 squad);

/// The place at the wall for a squad that would otherwise stand at p.
Vec2 wall_spot(const CityPicture& city, Vec2 p);
bool at_wall(const CityPicture& city, Vec2 p);
/// Where the way straight out from a place at the wall leaves the city's border.
Vec2 edge_of_wall(const CityPicture& city, Vec2 wall);

/// Whoever has his feet below this height stands in front of the city.
double front_line(const CityPicture& city);
/// Whether a squad stands in front of the city.
bool wall_front(const CityPicture& city, Vec2 p);
/// How far its feet are from the foot of the wall; 0 inside.
double wall_feet_gap(const CityPicture& city, Vec2 p);
/// Whether a place at the wall lies in the city's gate.
bool on_gate(const CityPicture& city, Vec2 wall);

}  // namespace city_wall
