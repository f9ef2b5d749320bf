#pragma once

#include "screens/dev/stage.h"

// The map as pictures and tests begin with it.

namespace dev {

/// The player looks out of his city, and all pictures of the map have been read.
MapView& look_out(Player& player);
/// The same for somebody who plays alone, always in the same land.
MapView& at_home(Stage& stage, Race race, bool is_explored);

/// What has come into sight is there after some frames.
void wait_for_land(Stage& stage);
void zoom_to(Stage& stage, MapView& map, double zoom);

}  // namespace dev
