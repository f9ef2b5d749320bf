/*
 * Finds a building's key by its exact common name and instantiates the table's JSON reader here.
 */
#include "content/buildings.h"

#include <algorithm>

BuildingId building_key_by_name(const BuildingTable& buildings, std::string_view name) {
    const auto found = std::ranges::find(buildings, name, &Building::name);
    return found == buildings.end() ? BuildingId{} : found->id;
}

template bool json::read(json::Reader&, BuildingTable&);
