#include "content/buildings.h"

template bool json::read(json::Reader&, BuildingTable&);
