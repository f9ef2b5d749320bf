#pragma once

#include <string>
#include <vector>

#include "content/ids.h"
#include "engine/controls.h"
#include "screens/shell/shell.h"

/// What a new level of the town hall brings.
struct TownHallGain {
    std::string name, before, now;
};
std::vector<TownHallGain> town_hall_gains(int level);
std::vector<BuildingId> opened_buildings(int level);

/// The town hall has reached a new level: what that changes, and what can be built now. Answers the layer,
/// which goes with a tap.
Control& show_town_hall(Shell& shell, int level);
