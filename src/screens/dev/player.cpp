/*
 * Plays the client as a person would, with a clock that moves only when told to. Touches, keys and
 * typed text go in as input events, and after each one a little time passes so that the controls
 * can answer. Controls are found by what is shown and what is written on them, the topmost first.
 * Words prepare the game while the screen is built and are acted on again afterwards, and the
 * destructor undoes the changes that were noted.
 */
#include "screens/dev/player.h"

#include <chrono>
#include <stdexcept>
#include <thread>

#include "engine/frame_detail.h"
#include "engine/frames.h"
#include "kingdom/forest.h"
#include "screens/dev/words/deeds.h"

using Kind = InputEvent::Kind;

namespace {

/// Whether these words stand on a label or a button.
bool says(const Control& control, std::string_view text) {
    // A part of the text is enough, so "Train" also finds "Train all".
    const auto stands_on = [text](const auto* part) {
        return part && part->text().find(text) != std::string::npos;
    };
    return stands_on(dynamic_cast<const Label*>(&control)) ||
           stands_on(dynamic_cast<const Button*>(&control));
}

/// What happens to him happens again the next time.
constexpr std::int64_t LAND = 4711;

MainScreen::Options on_known_land(MainScreen::Options options) {
    if (!options.land) options.land = LAND;
    return options;
}

// Without any words nothing is added, since a lone seed would already count as a word. A seed that
// was given stays.
DevWords on_known_land(DevWords words) {
    if (!words.empty() && !words.has("seed")) words.add("seed=" + std::to_string(LAND));
    return words;
}

}  // namespace

dev::Player::Player(App& app, const MainScreen::Options& options, DevWords words)
    : Player(app, on_known_land(options), on_known_land(std::move(words)), Free()) {
    wait(0.1);
}

// `prepared` reads `words_` while `screen` is being built, and its callback writes `sight_`.
// Members are built in the order of their declaration, so both have to be declared before
// `screen`.
dev::Player::Player(App& app, const MainScreen::Options& options, DevWords words, Free)
    : words_(std::move(words)), app(app), screen(app, prepared(options)) {
    if (sight_) dev::look(*this, *sight_);
    obeying_ = act(this->words_, *this);
}

dev::Player::~Player() {
    // Undone from the last to the first, so that each step finds the state that its change had
    // left.
    for (auto change = changed_.rbegin(); change != changed_.rend(); ++change) (*change)();
    forest::tried.reset();
}

void dev::Player::obey(DevWords next) {
    words_ = std::move(next);
    obeying_ = act(words_, *this);
}

/// Nothing that the words do to a game reaches the player's save.
MainScreen::Options dev::Player::prepared(MainScreen::Options options) {
    if (!change_game(words_)) return options;
    // Holds `this` and runs later, when the screen prepares its game, so the player may not move
    // in memory.
    options.prepare = [this](GameState& game) {
        staging::Staged staged{game, words_};
        act(staged);
        sight_ = std::move(staged.sight);
    };
    return options;
}

void dev::Player::wait(double seconds, double frame) {
    has_moved_time_ = true;
    for (double passed = 0; passed < seconds; passed += frame) {
        screen.clock.freeze(screen.clock.now() + frame);
        frames::pass(frame);
        app.controls.update();
        frames::frame_end.come();
    }
}

void dev::Player::let_time_pass() {
    // A shifted clock would end the saving of his own game.
    if (!std::exchange(has_moved_time_, false)) return;
    // Follows from the moment that the stopped clock had reached, before it is let go, so that the
    // time in the game does not jump.
    screen.clock.follow(screen.clock.now());
    screen.clock.thaw();
}

void dev::Player::wait_for_pictures() {
    has_moved_time_ = true;
    screen.clock.freeze(screen.clock.now());
    // Nobody looks at these frames, and large ones would take the processor from whoever reads.
    const double detail = std::exchange(most_frame_detail, 0.1);
    // Drawing can ask for further pictures, so reading and drawing take turns until nothing is
    // loading or arriving. The frames last 0 seconds, and the game stands still meanwhile.
    do {
        while (Texture::any_loading()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        app.frame(0);
    } while (Texture::any_loading() || Texture::any_arriving());
    most_frame_detail = detail;
    app.canvas.refresh();
}

void dev::Player::touch(Kind kind, Vec2 at, int finger) {
    app.controls.handle(InputEvent::touch(kind, at, finger));
    wait(0.1);
}

// A window that is still on its way in does not take fingers, and a tap would be lost on it.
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
    // Four moves of a quarter each: from 0 to 100 the finger is at 25, 50, 75 and 100, with time
    // passing between them as in a real drag.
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
    // Searched from the end, so that of two controls that fit the upper one is found, which is
    // also the one that a finger would hit.
    const auto found = std::find_if(controls.rbegin(), controls.rend(),
                                    [&](Control* control) { return control->shown() && test(*control); });
    return found == controls.rend() ? nullptr : *found;
}

// The text may stand on the button itself or on anything within it, such as a label beside its
// picture.
Button* dev::Player::button(std::string_view text) const {
    return dynamic_cast<Button*>(find([text](Control& control) {
        return dynamic_cast<Button*>(&control) &&
               std::ranges::any_of(control.all(), [text](Control* part) { return says(*part, text); });
    }));
}

int dev::Player::times_read(std::string_view text) const {
    int times = 0;
    // The test says no each time, so the search goes through every control that is shown and is
    // used only for counting.
    find([&](Control& control) {
        times += says(control, text);
        return false;
    });
    return times;
}

void dev::Player::tap(Control* control, std::string_view what) {
    // Fails here with the name that was looked for, so that a test tells what was missing.
    if (!control) throw std::logic_error("nobody sees " + std::string(what));
    tap(control->on_canvas().center());
}

void dev::Player::press(std::string_view name) { tap(seen(name), name); }
void dev::Player::press_text(std::string_view text) { tap(button(text), text); }

void dev::Player::type(std::string_view field, const std::string& text) {
    // The field has to be pressed first, since typed text carries no place and goes to whatever is
    // being edited.
    press(field);
    app.controls.handle(InputEvent::typed(text));
    wait(0.1);
}
