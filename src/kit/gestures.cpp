#include "kit/gestures.h"

#include <algorithm>
#include <cmath>

namespace {

using Kind = InputEvent::Kind;

constexpr double DRAG_AFTER = 16;  ///< a press that has moved farther ends without a tap
constexpr double TAP_WITHIN = 24;  ///< some devices report only where a finger rose
constexpr double WHEEL_STEP = 1.1;

}  // namespace

Gestures::Meaning Gestures::take(const InputEvent& event) {
    if (event.source == InputEvent::Source::TOUCH) return take_touch(event);
    return event.from_touch ? Meaning{} : take_mouse(event);
}

void Gestures::forget() {
    touches.clear();
    mouse_down.reset();
}

Gestures::Meaning Gestures::take_touch(const InputEvent& event) {
    const auto touch = std::ranges::find(touches, event.finger, &Touch::finger);
    if (event.kind == Kind::PRESS) {
        if (touch != touches.end()) touches.erase(touch);
        touches.push_back({event.finger, event.position});
        if (touches.size() == 1)
            begin(event.position);
        else
            dragged = true;
        pinch_dist = spread();
        return {};
    }
    if (touch == touches.end()) return {};
    if (event.kind == Kind::MOVE) {
        const Vec2 before = std::exchange(touch->position, event.position);
        if (touches.size() == 1) return {.motion = drag(before, event.position), .tap = {}};
        const double was = std::exchange(pinch_dist, spread());
        return {.zoom = was > 0 && pinch_dist > 0 ? pinch_dist / was : 1, .motion = {}, .tap = {}};
    }
    touches.erase(touch);
    pinch_dist = spread();
    const bool tapped = event.kind == Kind::RELEASE && touches.empty() && !dragged &&
                        event.position.distance(press_pos) < TAP_WITHIN;
    if (!tapped) return {};
    return {.motion = {}, .tap = event.position};
}

Gestures::Meaning Gestures::take_mouse(const InputEvent& event) {
    switch (event.kind) {
        case Kind::WHEEL:
            return {.zoom = std::pow(WHEEL_STEP, event.amount), .motion = {}, .tap = {}};
        case Kind::PINCH:
            return {.zoom = event.amount, .motion = {}, .tap = {}};
        case Kind::PRESS:
            if (!event.tap_press()) return {};
            begin(event.position);
            mouse_down = event.position;
            return {};
        case Kind::MOVE:
            if (!mouse_down) return {};
            return {.motion = drag(*std::exchange(mouse_down, event.position), event.position), .tap = {}};
        case Kind::RELEASE:
            if (!event.tap_release() || !std::exchange(mouse_down, std::nullopt) || dragged) return {};
            return {.motion = {}, .tap = event.position};
        case Kind::CANCEL:
            mouse_down.reset();
            return {};
        default:
            return {};
    }
}

void Gestures::begin(Vec2 position) {
    press_pos = position;
    dragged = false;
}

Vec2 Gestures::drag(Vec2 from, Vec2 to) {
    if (to.distance(press_pos) > DRAG_AFTER) dragged = true;
    return to - from;
}

/// Between the first two fingers; 0 for fewer.
double Gestures::spread() const {
    return touches.size() < 2 ? 0 : touches[0].position.distance(touches[1].position);
}
