#pragma once

#include <memory>

#include "engine/containers.h"

namespace UI {

/// For how many days in a row the player has come: a flame and the label "n", hidden until somebody fills and
/// shows it.
std::unique_ptr<Panel> streak_badge();

std::unique_ptr<Control> flame(double sz = 30);

}  // namespace UI
