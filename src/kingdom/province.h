#pragma once

#include "kingdom/kingdom.h"

/// What is to stand around a player's city: camps, a spring, nodes, ruins and bands, near enough for a
/// beginner. It has no ids yet. What finds no room is left out; with `all_camps` there is nothing at all
/// unless every camp finds room. `moving` is a city that will leave its present place.
std::vector<MapObject> province(const Kingdom& kingdom, Vec2 home, Id moving = {}, bool all_camps = false);
