#pragma once

#include "kingdom/kingdom.h"

/// What stands on a kingdom's map from its first day on: behemoths, AI cities, and, unless they are kept in
/// number later, the camps and sources of the inner rings. It follows from the map alone; ids count from
/// "k1".
std::vector<MapObject> base_objs(const Terrain& terrain, std::int64_t seed, bool live);

/// Moves the AI cities that the rules want in another ring than their usual one, onto open ground there. They
/// stand elsewhere for the forest, which would change with these rules, and swallow the cities of kingdoms
/// that are older.
void move_ai_cities(Kingdom& kingdom);
