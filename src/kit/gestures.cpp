/*
 * Turns raw input events into zoom, motion, taps and the start or end of a press. Touches and
 * mouse keep separate records of what is down, but share `press_pos_` and `dragged_`, which
 * `begin` resets, `drag` updates and `end` reads to tell a tap from a drag. Motion and zoom are
 * steps since the last event, so the caller has to add up or multiply them.
 */
#include "kit/gestures.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

using Kind = InputEvent::Kind;

constexpr double DRAG_AFTER = 16;  ///< a press that has moved farther ends without a tap
constexpr double TAP_WITHIN = 24;  ///< some devices report only where a finger rose
constexpr double WHEEL_STEP = 1.1;

}  // namespace

Gestures::Meaning Gestures::take(const InputEvent& event) {
    if (event.source == InputEvent::Source::TOUCH) return take_touch(event);
    // Mouse events that stem from a touch are dropped, or a finger would count twice.
    return event.from_touch ? Meaning{} : take_mouse(event);
}

void Gestures::forget() {
    touches_.clear();
    mouse_down_.reset();
}

Gestures::Meaning Gestures::take_touch(const InputEvent& event) {
    const auto touch = std::ranges::find(touches_, event.finger, &Touch::finger);
    if (event.kind == Kind::PRESS) {
        // A finger that is pressed again without having been released replaces its old entry.
        if (touch != touches_.end()) touches_.erase(touch);
        touches_.push_back({event.finger, event.position});
        pinch_dist_ = spread();
        if (touches_.size() == 1) return begin(event.position);
        // Stays set until the next single press, so lifting both fingers ends without a tap.
        dragged_ = true;
        return {.broken_off = true};
    }
    if (touch == touches_.end()) return {};
    if (event.kind == Kind::MOVE) {
        const Vec2 before = std::exchange(touch->position, event.position);
        if (touches_.size() == 1) return {.motion = drag(before, event.position)};
        const double was = std::exchange(pinch_dist_, spread());
        // From 100 to 120 apart gives 1.2. Fingers that were or are on one spot give 1 instead of
        // a division by zero or a zoom to nothing.
        return {.zoom = was > 0 && pinch_dist_ > 0 ? pinch_dist_ / was : 1};
    }
    touches_.erase(touch);
    // Measured anew whenever a finger comes or goes, so that the zoom does not jump with a new
    // pair.
    pinch_dist_ = spread();
    if (!touches_.empty()) return {};
    return event.kind == Kind::RELEASE ? end(event.position, TAP_WITHIN) : Meaning{.broken_off = true};
}

Gestures::Meaning Gestures::take_mouse(const InputEvent& event) {
    switch (event.kind) {
        case Kind::WHEEL:
            return {.zoom = std::pow(WHEEL_STEP, event.amount)};
        case Kind::PINCH:
            return {.zoom = event.amount};
        case Kind::PRESS:
            if (!event.tap_press()) return {};
            mouse_down_ = event.position;
            return begin(event.position);
        case Kind::MOVE:
            if (!mouse_down_) return {};
            return {.motion = drag(*std::exchange(mouse_down_, event.position), event.position)};
        case Kind::RELEASE:
            // The kind of release is checked first, so one that is no tap release leaves the press
            // standing.
            if (!event.tap_release() || !std::exchange(mouse_down_, std::nullopt)) return {};
            // For the mouse only `dragged_` decides, with no limit on the distance at the release.
            return end(event.position, std::numeric_limits<double>::infinity());
        case Kind::CANCEL:
            return {.broken_off = std::exchange(mouse_down_, std::nullopt).has_value()};
        default:
            return {};
    }
}

Gestures::Meaning Gestures::begin(Vec2 position) {
    press_pos_ = position;
    dragged_ = false;
    return {.press = position};
}

Gestures::Meaning Gestures::end(Vec2 position, double tap_within) const {
    Meaning meaning{.release = position};
    if (!dragged_ && position.distance(press_pos_) < tap_within) meaning.tap = position;
    return meaning;
}

Vec2 Gestures::drag(Vec2 from, Vec2 to) {
    // Never unset here: a finger that strays by 20 and comes back still makes no tap.
    if (to.distance(press_pos_) > DRAG_AFTER) dragged_ = true;
    return to - from;
}

/// Between the first two fingers; 0 for fewer.
double Gestures::spread() const {
    return touches_.size() < 2 ? 0 : touches_[0].position.distance(touches_[1].position);
}
