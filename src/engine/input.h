#pragma once

#include <cstdint>
#include <string>

#include "base/geometry.h"

union SDL_Event;
class Canvas;

/// One thing that the player did. Tests and scripted sessions make such events themselves; they take the same
/// way as those of the device.
///
/// The first finger arrives twice: as a touch, and as a mouse event made from it (`from_touch`). Controls
/// follow the mouse alone; who follows the fingers leaves out the mouse events made from them.
struct InputEvent {
    enum class Kind : std::uint8_t { PRESS, MOVE, RELEASE, CANCEL, WHEEL, PINCH, KEY, TEXT, BACK };
    enum class Source : std::uint8_t { MOUSE, TOUCH };
    enum class Button : std::uint8_t { LEFT, RIGHT, MIDDLE };
    enum class Key : std::uint8_t {
        NONE,
        ENTER,
        ESCAPE,
        TAB,
        BACKSPACE,
        DELETE,
        LEFT,
        RIGHT,
        UP,
        DOWN,
        HOME,
        END,
        PAGE_UP,
        PAGE_DOWN,
        OTHER
    };

    Kind kind = Kind::PRESS;
    Source source = Source::MOUSE;
    bool from_touch = false;
    int finger = 0;                ///< 0 is the first one on the screen
    Button button = Button::LEFT;  ///< of a mouse's press or release
    bool held = false;             ///< whether the left button is down while the mouse moves
    Vec2 position;                 ///< on the canvas, in units
    double amount = 0;             ///< turns of the wheel, up being positive; by how much a pinch enlarges
    Key key = Key::NONE;
    char32_t letter = 0;  ///< the key's own sign, for shortcuts
    bool control = false, shift = false;
    std::string text;  ///< typed, already composed

    static InputEvent press(Vec2 at) { return {.kind = Kind::PRESS, .held = true, .position = at}; }
    static InputEvent move(Vec2 to, bool held = true) {
        return {.kind = Kind::MOVE, .held = held, .position = to};
    }
    static InputEvent release(Vec2 at) { return {.kind = Kind::RELEASE, .position = at}; }
    static InputEvent touch(Kind kind, Vec2 at, int finger = 0) {
        return {.kind = kind, .source = Source::TOUCH, .finger = finger, .position = at};
    }
    static InputEvent typed(std::string text) { return {.kind = Kind::TEXT, .text = std::move(text)}; }
    static InputEvent pressed(Key key) { return {.kind = Kind::KEY, .key = key}; }

    bool pointer() const { return kind <= Kind::CANCEL; }
    /// The left mouse button or the first finger's mouse twin: what a tap is made of.
    bool tap_press() const { return is_left(Kind::PRESS); }
    bool tap_release() const { return is_left(Kind::RELEASE); }

  private:
    bool is_left(Kind wanted) const {
        return kind == wanted && source == Source::MOUSE && button == Button::LEFT;
    }
};
