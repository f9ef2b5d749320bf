#pragma once

#include "screens/main/main_screen.h"

namespace dev {

/// What a developer's words ask of the screens once they show his game. It goes on while the task is kept.
Task<> change_view(const DevWords& words, MainScreen& screen);

}  // namespace dev
