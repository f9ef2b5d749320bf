#pragma once

#include <optional>
#include <vector>

#include "engine/input.h"

/// Reads drags, pinches and taps out of what fingers and mouse do on the city or the map.
class Gestures {
  public:
    /// What an event means.
    struct Meaning {
        double zoom = 1;  ///< factor
        Vec2 motion;      ///< of the finger that drags
        std::optional<Vec2> tap;

        // For who lets a finger draw something.
        std::optional<Vec2> press, release;  ///< of one that is alone
        bool broken_off = false;             ///< by a second finger, or by what took the first one
    };
    Meaning take(const InputEvent& event);

    /// Something covers the land: what has begun on it ends without a meaning.
    void forget();

  private:
    struct Touch {
        int finger;
        Vec2 position;
    };

    Meaning take_touch(const InputEvent& event);
    Meaning take_mouse(const InputEvent& event);
    Meaning begin(Vec2 position);
    Meaning end(Vec2 position, double tap_within) const;
    Vec2 drag(Vec2 from, Vec2 to);
    double spread() const;

    std::vector<Touch> touches_;  ///< in the order in which they came
    Vec2 press_pos_;
    bool dragged_ = false;  ///< too far, or by two fingers: its end is no tap
    double pinch_dist_ = 0;
    std::optional<Vec2> mouse_down_;  ///< where the mouse was last
};
