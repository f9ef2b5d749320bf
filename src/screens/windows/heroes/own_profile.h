#pragma once

#include "screens/shell/shell.h"

/// Shows the player how others see him now, instead of the window in which he has changed that.
void show_own_profile(Shell& shell);
