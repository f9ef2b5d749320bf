#pragma once

#include "screens/main/main_screen.h"

namespace dev {

/// Somebody who plays by touching the screen, in a time that only he moves: for tests, pictures and
/// measurements. He finds what he touches by its name, or by what stands on it.
///
///     Player player(app, {.save = file, .net = &kingdom});
///     player.press("have_btn");
///     player.type("login", "hero_1");
///     player.press_text("Войти");
class Player {
  public:
    Player(App& app, const MainScreen::Options& options);

    App& app;
    MainScreen screen;

    GameState& game() { return screen.game; }
    CityView& city() { return screen.city_view(); }
    WindowLayer& windows() { return screen.parts().windows; }

    void wait(double seconds, double frame = 0.1);

    void touch(InputEvent::Kind kind, Vec2 at, int finger = 0);
    /// Until a window that has just opened minds his fingers. He does so before each tap and drag.
    void look();
    void tap(Vec2 at);
    void drag(Vec2 from, Vec2 to);
    void back();

    /// What he sees under that name, the topmost one, or nothing.
    template <class C = Control>
    C* seen(std::string_view name) const {
        return dynamic_cast<C*>(find([&](Control& control) { return control.name() == name; }));
    }
    /// A button with these words on it, or a part of them.
    Button* button(std::string_view text) const;
    bool reads(std::string_view text) const { return times_read(text) > 0; }
    int times_read(std::string_view text) const;

    // Each throws when there is no such thing to see.
    void press(std::string_view name);
    void press_text(std::string_view text);
    void type(std::string_view field, const std::string& text);

  private:
    Control* find(const std::function<bool(Control&)>& test) const;
    void tap(Control* control, std::string_view what);

    Task<> demo;
};

}  // namespace dev
