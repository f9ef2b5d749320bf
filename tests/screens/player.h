#pragma once

#include <gtest/gtest.h>

#include <stdexcept>

#include "base/files.h"
#include "screens/dev/player.h"
#include "tests/base/temporary_folder.h"
#include "tests/kit/own_settings.h"

/// The window of all sessions, without a display, and with settings of their own. It is never closed: what
/// the system's libraries keep for it would count as lost memory.
inline App& session_app() {
    static const std::string settings = own_settings();
    static App& app = *new App({.title = "tests", .width = 800, .height = 450, .display = false});
    return app;
}

/// A save of its own, gone at the end.
struct SaveFolder {
    TemporaryFolder folder;

    std::string save() const { return folder.path + "/save.json"; }
};

/// Somebody who plays on this machine alone. Without a save he chooses humans.
class Player : public dev::Player {
  public:
    explicit Player(const std::string& save)
        : dev::Player(session_app(),
                      {.save = save, .audio = Audio::Output::NONE, .watched = false, .tells_story = false}) {
        if (game().has_game()) return;
        press("choose_humans");
        press("play");
    }

    /// Where he sees a point of the city.
    Vec2 seen_at(Vec2 in_world) const { return app.canvas.to_canvas(in_world); }
    const CitySprite& building(BuildingId key) {
        for (const city::Standing& standing : city().buildings())
            if (standing.key == key) return *standing.sprite;
        throw std::logic_error("there is no such building");
    }

    Picture picture() const { return app.canvas.picture(); }
};
