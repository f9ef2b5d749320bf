#pragma once

#include "engine/controls.h"
#include "engine/frames.h"
#include "tests/engine/stage.h"

/// Controls on the canvas of the tests, with one empty layer.
struct ControlsStage {
    Canvas& canvas = stage();
    Controls controls{canvas};
    Control& layer = controls.add_layer(1);

    void frame(double seconds = 0.02) {
        frames::pass(seconds);
        controls.update();
    }
    void tap(Vec2 at) {
        controls.handle(InputEvent::press(at));
        controls.handle(InputEvent::release(at));
    }
    /// A finger that goes down, moves through the points, one a frame, and stays.
    void touch(std::initializer_list<Vec2> way) {
        controls.handle(InputEvent::touch(InputEvent::Kind::PRESS, *way.begin()));
        for (const Vec2* at = way.begin() + 1; at != way.end(); ++at) {
            frame();
            controls.handle(InputEvent::touch(InputEvent::Kind::MOVE, *at));
        }
    }
    void lift(Vec2 at) { controls.handle(InputEvent::touch(InputEvent::Kind::RELEASE, at)); }
};

inline void PrintTo(const Rect& r, std::ostream* out) {
    *out << '[' << r.left << ' ' << r.top << ' ' << r.right << ' ' << r.bottom << ']';
}

/// A control that only asks for room.
inline std::unique_ptr<Control> spacer(double width, double height) {
    auto control = std::make_unique<Control>();
    control->set_min_size({width, height});
    return control;
}
