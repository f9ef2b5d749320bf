#pragma once

#include <functional>
#include <string>
#include <vector>

#include "screens/dev/stage.h"

namespace dev {

/// A state of the client that is worth looking at, and how one gets there.
struct Scene {
    std::string name;
    std::function<void(Stage&)> stage;
};

using Scenes = std::vector<Scene>;

/// That of the device, which takes half of the screen.
void show_keyboard(Player& player);

/// Screens before the game, and what interrupts it.
Scenes session_scenes();
/// Windows, popups and toasts as such.
Scenes shell_scenes();
/// The cities of all peoples, from far and near.
Scenes town_scenes();
/// The windows of the city: its buildings, tasks and days.
Scenes city_window_scenes();
/// What stays over city and map, and what celebrates.
Scenes hud_scenes();
/// The land and the kingdom.
Scenes map_scenes();
/// Armies on them.
Scenes march_scenes();
/// Battles, second by second.
Scenes battle_scenes();
/// What armies do, meet and report.
Scenes army_window_scenes();
/// Alliances, and what their members do together.
Scenes alliance_scenes();
/// Heroes, cards and chests, and how the ruler shows himself.
Scenes hero_scenes();
/// The newcomers' path, the kingdom's events, and the arena.
Scenes season_scenes();
/// What the kingdom tells of its events, its war and its arena.
Scenes event_scenes();
/// Who leads the kingdom.
Scenes rank_scenes();
/// What players say to each other.
Scenes chat_scenes();
/// What `setup` and `open` know.
Scenes word_scenes();

/// All there are: each subject has its own list.
inline Scenes all_scenes() {
    Scenes all;
    const auto add = [&all](const Scenes& some) { all.insert(all.end(), some.begin(), some.end()); };
    add(session_scenes());
    add(shell_scenes());
    add(town_scenes());
    add(city_window_scenes());
    add(hud_scenes());
    add(army_window_scenes());
    add(map_scenes());
    add(march_scenes());
    add(battle_scenes());
    add(alliance_scenes());
    add(hero_scenes());
    add(season_scenes());
    add(event_scenes());
    add(rank_scenes());
    add(chat_scenes());
    add(word_scenes());
    return all;
}

/// That one, if there is any.
std::optional<Scene> scene_called(std::string_view name);

}  // namespace dev
