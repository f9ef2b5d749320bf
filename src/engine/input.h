#pragma once

#include <cstdint>
#include <string>
#include <utility>

#include "base/geometry.h"

/// One thing that the player did. Tests and scripted sessions make such events themselves; they take the same
/// way as those of the device.
///
/// The first finger counts twice: after each of its touches comes the mouse event made from it
/// (`from_touch`). Controls follow the mouse alone; whoever follows the fingers leaves out the mouse events
/// made from them.
struct InputEvent {
    enum class Kind : std::uint8_t {
        PRESS,
        MOVE,
        RELEASE,
        CANCEL,  ///< a press that ends without having been one
        WHEEL,
        PINCH,
        KEY,
        TEXT,
        BACK
    };
    enum class Source : std::uint8_t { MOUSE, TOUCH };
    enum class Button : std::uint8_t { LEFT, RIGHT, MIDDLE };
    enum class Key : std::uint8_t { ENTER, BACKSPACE, DELETE, LEFT, RIGHT, UP, DOWN, HOME, END };

    Kind kind = Kind::PRESS;
    Source source = Source::MOUSE;
    bool from_touch = false;
    int finger = 0;                ///< 0 is the first one on the screen
    Button button = Button::LEFT;  ///< of a mouse's press or release
    bool held = false;             ///< whether the left button is down while the mouse moves
    Vec2 position;                 ///< on the canvas, in units
    double amount = 0;             ///< turns of the wheel, away from the player; how much a pinch enlarges
    Key key = Key::ENTER;
    std::string text;  ///< typed

    static InputEvent press(Vec2 at) { return {.kind = Kind::PRESS, .position = at}; }
    static InputEvent move(Vec2 to, bool held = true) {
        return {.kind = Kind::MOVE, .held = held, .position = to};
    }
    static InputEvent release(Vec2 at) { return {.kind = Kind::RELEASE, .position = at}; }
    static InputEvent touch(Kind kind, Vec2 at, int finger = 0) {
        return {.kind = kind, .source = Source::TOUCH, .finger = finger, .position = at};
    }
    static InputEvent wheel(Vec2 at, double turns) {
        return {.kind = Kind::WHEEL, .position = at, .amount = turns};
    }
    static InputEvent typed(std::string text) { return {.kind = Kind::TEXT, .text = std::move(text)}; }
    static InputEvent pressed(Key key) { return {.kind = Kind::KEY, .key = key}; }

    /// Whether it belongs to a finger or mouse button that goes down, moves and goes up.
    bool pointer() const { return kind <= Kind::CANCEL; }
    /// By the left mouse button, or by the mouse twin of the first finger: what taps are made of.
    bool tap_press() const { return kind == Kind::PRESS && left(); }
    bool tap_release() const { return kind == Kind::RELEASE && left(); }

  private:
    bool left() const { return source == Source::MOUSE && button == Button::LEFT; }
};
