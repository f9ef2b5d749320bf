#include "screens/dev/player.h"

#include <stdexcept>

#include "engine/frames.h"
#include "screens/dev/words/dev_view.h"

using Kind = InputEvent::Kind;

namespace {

/// Whether these words stand on a label or a button.
bool says(const Control& control, std::string_view text) {
    const auto stands_on = [text](const auto* part) {
        return part && part->text().find(text) != std::string::npos;
    };
    return stands_on(dynamic_cast<const Label*>(&control)) ||
           stands_on(dynamic_cast<const Button*>(&control));
}

/// What happens to him happens again the next time.
MainScreen::Options on_known_land(MainScreen::Options options) {
    constexpr std::int64_t LAND = 4711;
    if (!options.land) options.land = LAND;
    return options;
}

}  // namespace

dev::Player::Player(App& app, const MainScreen::Options& options)
    : app(app), screen(app, on_known_land(options)), demo(change_view(options.words, screen)) {
    wait(0.1);
}

void dev::Player::wait(double seconds, double frame) {
    for (double passed = 0; passed < seconds; passed += frame) {
        screen.clock.freeze(screen.clock.now() + frame);
        frames::pass(frame);
        app.controls.update();
        frames::frame_end.come();
    }
}

void dev::Player::touch(Kind kind, Vec2 at, int finger) {
    app.controls.handle(InputEvent::touch(kind, at, finger));
    wait(0.1);
}

void dev::Player::look() {
    while (windows().is_open() && !windows().takes_fingers()) wait(0.1);
}

void dev::Player::tap(Vec2 at) {
    look();
    touch(Kind::PRESS, at);
    touch(Kind::RELEASE, at);
}

void dev::Player::drag(Vec2 from, Vec2 to) {
    look();
    touch(Kind::PRESS, from);
    for (const double k : {0.25, 0.5, 0.75, 1.0}) touch(Kind::MOVE, from.lerp(to, k));
    touch(Kind::RELEASE, to);
}

void dev::Player::back() {
    app.controls.handle({.kind = Kind::BACK});
    wait(0.1);
}

Control* dev::Player::find(const std::function<bool(Control&)>& test) const {
    std::vector<Control*> controls;  // the topmost one last
    for (Control* const layer : app.controls.layers())
        for (Control* const control : layer->all()) controls.push_back(control);
    const auto found = std::find_if(controls.rbegin(), controls.rend(),
                                    [&](Control* control) { return control->shown() && test(*control); });
    return found == controls.rend() ? nullptr : *found;
}

Button* dev::Player::button(std::string_view text) const {
    return dynamic_cast<Button*>(find([text](Control& control) {
        return dynamic_cast<Button*>(&control) &&
               std::ranges::any_of(control.all(), [text](Control* part) { return says(*part, text); });
    }));
}

int dev::Player::times_read(std::string_view text) const {
    int times = 0;
    find([&](Control& control) {
        times += says(control, text);
        return false;
    });
    return times;
}

void dev::Player::tap(Control* control, std::string_view what) {
    if (!control) throw std::logic_error("nobody sees " + std::string(what));
    tap(control->on_canvas().center());
}

void dev::Player::press(std::string_view name) { tap(seen(name), name); }
void dev::Player::press_text(std::string_view text) { tap(button(text), text); }

void dev::Player::type(std::string_view field, const std::string& text) {
    press(field);
    app.controls.handle(InputEvent::typed(text));
    wait(0.1);
}
