#pragma once

#include <string>

#include "screens/main/main_screen.h"

namespace dev {

/// What is on the screen and in the game, as JSON for tools that tap it: positions are pixels of the window.
std::string dump(App& app, MainScreen& screen);

}  // namespace dev
