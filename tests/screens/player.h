#pragma once

#include <gtest/gtest.h>

#include <stdexcept>

#include "base/files.h"
#include "engine/frames.h"
#include "screens/shell/main_screen.h"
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

/// Somebody who plays by touching the screen, in a time that only he moves.
class Player {
  public:
    explicit Player(const std::string& save) : screen(app, {save, {}, Audio::Output::NONE}) { wait(0.1); }

    GameState& game() { return screen.game; }
    CityView& city() { return screen.city_view(); }
    WindowLayer& windows() { return screen.parts().windows; }

    void wait(double seconds, double frame = 0.1) {
        for (double passed = 0; passed < seconds; passed += frame) {
            screen.clock.freeze(screen.clock.now() + frame);
            frames::pass(frame);
            app.controls.update();
            frames::frame_end.come();
        }
    }

    void touch(InputEvent::Kind kind, Vec2 at, int finger = 0) {
        app.controls.handle(InputEvent::touch(kind, at, finger));
        wait(0.1);
    }
    void tap(Vec2 at) {
        touch(InputEvent::Kind::PRESS, at);
        touch(InputEvent::Kind::RELEASE, at);
    }
    void drag(Vec2 from, Vec2 to) {
        touch(InputEvent::Kind::PRESS, from);
        for (const double k : {0.25, 0.5, 0.75, 1.0}) touch(InputEvent::Kind::MOVE, from.lerp(to, k));
        touch(InputEvent::Kind::RELEASE, to);
    }

    /// Where he sees a point of the city.
    Vec2 seen(Vec2 in_world) const { return app.canvas.to_canvas(in_world); }
    const CitySprite& building(BuildingId key) {
        for (const city::Standing& standing : city().buildings())
            if (standing.key == key) return *standing.sprite;
        throw std::logic_error("there is no such building");
    }

    /// What he sees under that name in the window over the middle of the screen, or nothing.
    template <class C = Control>
    C* in_window(std::string_view name) {
        Control* control = app.controls.at(app.canvas.size() / 2);
        while (control && control->parent()) control = control->parent();
        if (!control) return nullptr;
        for (Control* const part : control->all())
            if (part->name() == name && part->shown()) return dynamic_cast<C*>(part);
        return nullptr;
    }
    void press(std::string_view name) { tap(in_window(name)->on_canvas().center()); }

    Picture picture() const { return app.canvas.picture(); }

  private:
    App& app = session_app();
    MainScreen screen;
};
