#pragma once

#include "screens/main/main_screen.h"
#include "staging/staged.h"

namespace dev {

/// Somebody who plays by touching the screen, in a time that only he moves: for tests, pictures and
/// measurements. He finds what he touches by its name, or by what stands on it.
///
///     Player player(app, {.save = file, .net = &kingdom});
///     player.press("have_btn");
///     player.type("login", "hero_1");
///     player.press_text("Войти");
///
/// Words can tell how his game begins (`dev::all_words`).
class Player {
  public:
    Player(App& app, const MainScreen::Options& options, DevWords words = {});

    /// The same for somebody who plays for himself, in his own time and on a land that nobody knows.
    struct Free {};
    Player(App& app, const MainScreen::Options& options, DevWords words, Free);
    ~Player();

  private:
    DevWords words_;
    std::optional<staging::Sight> sight_;

  public:
    App& app;
    MainScreen screen;

    GameState& game() { return screen.game; }
    CityView& city() { return screen.city_view(); }
    WindowLayer& windows() { return screen.parts().windows; }

    void wait(double seconds, double frame = 0.1);
    /// From now on time passes by itself, from the moment on to which he has moved it.
    void let_time_pass();
    /// Until all pictures are there that the screen has asked for. No time passes.
    void wait_for_pictures();
    /// What these words ask of the client happens now.
    void obey(DevWords next);
    /// Whether nothing of that is left to do.
    bool has_obeyed() const { return obeying_.done(); }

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

    /// What words have begun, and what they lay over the screen.
    Tasks started;
    Item sheet;

    /// Something that outlives this client is different as long as he plays.
    template <class T>
    void change(T& what, std::type_identity_t<T> to) {
        changed_.emplace_back([&what, before = std::exchange(what, std::move(to))] { what = before; });
    }

    bool is_panning = false;        ///< over the map, as they said
    bool has_lost_picture = false;  ///< which they wanted to keep
    /// They have nothing more for this program to do.
    void end() {
        has_ended = true;
        app.quit();
    }
    bool has_ended = false;

  private:
    MainScreen::Options prepared(MainScreen::Options options);
    Control* find(const std::function<bool(Control&)>& test) const;
    void tap(Control* control, std::string_view what);

    std::vector<std::function<void()>> changed_;
    bool has_moved_time_ = false;
    Task<> obeying_;
};

}  // namespace dev
