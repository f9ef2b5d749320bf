#pragma once

#include <string_view>
#include <vector>

#include "screens/dev/stage.h"

namespace dev {

/// A state of the client that is worth looking at, and how one gets there.
struct Scene {
    std::string_view name;
    void (*stage)(Stage&);
};

using Scenes = std::vector<Scene>;

/// Screens before the game, and what interrupts it.
Scenes session_scenes();
/// Windows, popups and toasts as such.
Scenes shell_scenes();
/// The land and the kingdom.
Scenes map_scenes();
/// Battles, second by second.
Scenes battle_scenes();

/// What armies do, meet and report.
Scenes army_window_scenes();

/// All there are: each subject has its own list.
inline Scenes all_scenes() {
    Scenes all;
    for (const Scenes& some :
         {session_scenes(), shell_scenes(), map_scenes(), battle_scenes(), army_window_scenes()})
        all.insert(all.end(), some.begin(), some.end());
    return all;
}

}  // namespace dev
