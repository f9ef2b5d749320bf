#pragma once

#include <memory>

#include "content/ids.h"
#include "engine/button.h"
#include "screens/shell/shell.h"

/// Whether the task that comes next asks for a level of this building.
bool is_next_task(const Shell& shell, BuildingId key);

/// The button with a glowing frame, and an arrow that points at it.
std::unique_ptr<Control> guide_pulse(std::unique_ptr<Button> button);
