#pragma once

#include "kingdom/map_object.h"
#include "kingdom/terrain.h"

/// What stands on a kingdom's map from its first day on: behemoths, AI cities, and, unless they are kept in
/// number later, the camps and sources of the inner rings. It follows from the map alone; ids count from
/// "k1".
std::vector<MapObject> base_objs(const Terrain& terrain, std::int64_t seed, bool live);
