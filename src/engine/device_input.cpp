/*
 * Turns SDL's events into `InputEvent`s with positions in units of the canvas, and hands them to
 * the controls. Mouse, keys and text pass straight through, while a touch is first given a finger
 * number, which it keeps until it is lifted, so that all its events find the same press. In the
 * other direction, a change of focus starts or stops SDL's text input, and the height of the
 * screen keyboard is written into `device()`.
 */
#include "engine/device_input.h"

#include <SDL.h>

#ifdef __ANDROID__
#include <jni.h>
#endif

#include <algorithm>

#include "engine/device.h"

namespace {

using Kind = InputEvent::Kind;
using Key = InputEvent::Key;

// Empty for all other keys, whose SDL_KEYDOWN is then ignored: the characters they type arrive as
// SDL_TEXTINPUT.
std::optional<Key> key_of(SDL_Keycode code) {
    switch (code) {
        case SDLK_RETURN:
        case SDLK_KP_ENTER:
            return Key::ENTER;
        case SDLK_BACKSPACE:
            return Key::BACKSPACE;
        case SDLK_DELETE:
            return Key::DELETE;
        case SDLK_LEFT:
            return Key::LEFT;
        case SDLK_RIGHT:
            return Key::RIGHT;
        case SDLK_UP:
            return Key::UP;
        case SDLK_DOWN:
            return Key::DOWN;
        case SDLK_HOME:
            return Key::HOME;
        case SDLK_END:
            return Key::END;
        default:
            return {};
    }
}

// Whatever is neither left nor right counts as MIDDLE, the side buttons of a mouse too.
InputEvent::Button button_of(Uint8 number) {
    return number == SDL_BUTTON_LEFT    ? InputEvent::Button::LEFT
           : number == SDL_BUTTON_RIGHT ? InputEvent::Button::RIGHT
                                        : InputEvent::Button::MIDDLE;
}

#ifdef __ANDROID__
/// How much of the window the system keeps for its keyboard, in pixels. SDL can't tell.
double covered_height(int window_height) {
    constexpr jint REFERENCES = 16;
    auto* const java = static_cast<JNIEnv*>(SDL_AndroidGetJNIEnv());
    // Each call below that returns an object makes a local reference. The frame releases them
    // together; without it they would pile up, since this runs again and again without returning
    // to Java.
    if (java->PushLocalFrame(REFERENCES) != 0) return 0;
    const auto ask = [java](jobject whom, const char* method, const char* type) {
        return java->CallObjectMethod(whom, java->GetMethodID(java->GetObjectClass(whom), method, type));
    };
    const auto activity = static_cast<jobject>(SDL_AndroidGetActivity());
    const jobject view =
        ask(ask(activity, "getWindow", "()Landroid/view/Window;"), "getDecorView", "()Landroid/view/View;");
    const jclass rect = java->FindClass("android/graphics/Rect");
    const jobject seen = java->NewObject(rect, java->GetMethodID(rect, "<init>", "()V"));
    const jmethodID fill = java->GetMethodID(java->GetObjectClass(view), "getWindowVisibleDisplayFrame",
                                             "(Landroid/graphics/Rect;)V");
    java->CallVoidMethod(view, fill, seen);
    const jint bottom = java->GetIntField(seen, java->GetFieldID(rect, "bottom", "I"));
    java->PopLocalFrame(nullptr);
    // `bottom` is where the visible part of the window ends: 1500 in a window 2400 high means that
    // 900 are covered. If it lies below the window's end, the answer is 0.
    return std::max(0, window_height - bottom);
}
#else
/// SDL only tells that there is one: on a phone that lies on its side, it takes half the screen.
double covered_height(int window_height) { return window_height / 2.0; }
#endif

}  // namespace

DeviceInput::DeviceInput(Controls& controls, const Window& window) : controls_(controls), window_(window) {
    // The controls make mouse events from touches themselves, so that scripted touches do the same.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Makes Android's back button arrive as a key, SDLK_AC_BACK, instead of leaving the program.
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    // SDL starts text input by itself where there is no screen keyboard. Here it has to wait until
    // a control gets the focus.
    SDL_StopTextInput();
    focus_changed_ = controls.focus_changed.connect(
        [this] { this->controls_.focused() ? SDL_StartTextInput() : SDL_StopTextInput(); });
}

Vec2 DeviceInput::on_canvas(int x, int y) const {
    int width = 1, height = 1;
    SDL_GetWindowSize(window_.handle(), &width, &height);
    // The mouse comes in the window's own coordinates, which may differ from pixels on a dense
    // screen, so they are divided by the size that SDL gives in the same measure. In a window 800
    // wide with a canvas of 400 units, x = 200 becomes 100.
    return {x * controls_.size().x / width, y * controls_.size().y / height};
}

void DeviceInput::take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            controls_.handle({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::PRESS : Kind::RELEASE,
                              .button = button_of(event.button.button),
                              .position = on_canvas(event.button.x, event.button.y)});
            break;
        case SDL_MOUSEMOTION:
            controls_.handle({.kind = Kind::MOVE,
                              .held = (event.motion.state & SDL_BUTTON_LMASK) != 0,
                              .position = on_canvas(event.motion.x, event.motion.y)});
            break;
        case SDL_MOUSEWHEEL:
            controls_.handle({.kind = Kind::WHEEL,
                              .position = on_canvas(event.wheel.mouseX, event.wheel.mouseY),
                              .amount = event.wheel.preciseY});
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            touch(event.tfinger);
            break;
        // SDL repeats this event while a key is held, so a held backspace goes on deleting.
        case SDL_KEYDOWN:
            if (event.key.keysym.sym == SDLK_AC_BACK)
                controls_.handle({.kind = Kind::BACK});
            else if (const std::optional<Key> key = key_of(event.key.keysym.sym))
                controls_.handle(InputEvent::pressed(*key));
            break;
        case SDL_TEXTINPUT:
            controls_.handle(InputEvent::typed(event.text.text));
            break;
        default:
            break;
    }
}

void DeviceInput::let_go() {
    // Each slot is emptied before the controls hear the CANCEL. If SDL still reports the same
    // touch afterwards, `touch` doesn't know it and ignores it until a new FINGERDOWN.
    for (std::size_t i = 0; i < fingers_.size(); ++i)
        if (const auto finger = std::exchange(fingers_[i], {}))
            controls_.handle(InputEvent::touch(Kind::CANCEL, finger->position, static_cast<int>(i)));
    controls_.handle({.kind = Kind::CANCEL});
}

void DeviceInput::watch_keyboard() const {
    // Without support for a screen keyboard the height is left alone, so a value set to try
    // something out stays.
    if (!SDL_HasScreenKeyboardSupport()) return;
    const bool is_there = SDL_IsScreenKeyboardShown(window_.handle()) == SDL_TRUE;
    device().keyboard_height = is_there ? covered_height(window_.height()) : 0;
}

void DeviceInput::touch(const SDL_TouchFingerEvent& event) {
    auto finger = std::find_if(fingers_.begin(), fingers_.end(),
                               [&](const auto& known) { return known && known->id == event.fingerId; });
    if (finger == fingers_.end()) {
        if (event.type != SDL_FINGERDOWN) return;
        // Takes the lowest free number: if fingers 0 and 1 are down and 0 is lifted, the next one
        // becomes 0 while 1 keeps its number.
        finger = std::find(fingers_.begin(), fingers_.end(), std::nullopt);
        // The iterator is replaced because growing the vector may move its elements.
        if (finger == fingers_.end()) finger = fingers_.emplace(finger);
    }
    // Has to be measured before the new position is stored, as a pinch is the ratio of the two
    // distances: from 100 to 110 gives 1.1.
    const std::optional<double> before = spread();
    const Vec2 position{event.x * controls_.size().x, event.y * controls_.size().y};
    *finger = Finger{event.fingerId, position};

    const SDL_TouchDeviceType device = SDL_GetTouchDeviceType(event.touchId);
    // A touch device of unknown type is treated like a screen.
    if (device == SDL_TOUCH_DEVICE_DIRECT || device == SDL_TOUCH_DEVICE_INVALID) {
        const Kind kind = event.type == SDL_FINGERDOWN     ? Kind::PRESS
                          : event.type == SDL_FINGERMOTION ? Kind::MOVE
                                                           : Kind::RELEASE;
        controls_.handle(InputEvent::touch(kind, position, static_cast<int>(finger - fingers_.begin())));
    } else if (event.type == SDL_FINGERMOTION && before > 0.0) {
        // The fingers lie on a trackpad beside the screen: only their pinch has a meaning.
        int x = 0, y = 0;
        // Places on a trackpad mean nothing on the canvas, so the pinch happens where the mouse
        // is. `before > 0.0` is false for an empty value too, so here two fingers are known and
        // the division is by more than 0.
        SDL_GetMouseState(&x, &y);
        controls_.handle({.kind = Kind::PINCH, .position = on_canvas(x, y), .amount = *spread() / *before});
    }
    // Last, since the release above still needs the number. It frees the slots of trackpad fingers
    // as well.
    if (event.type == SDL_FINGERUP) finger->reset();
}

/// How far apart two fingers are.
std::optional<double> DeviceInput::spread() const {
    std::vector<Vec2> positions;
    for (const auto& finger : fingers_)
        if (finger) positions.push_back(finger->position);
    // With one finger or with three there is no single distance, and so no pinch.
    if (positions.size() != 2) return {};
    return positions[0].distance(positions[1]);
}
