#pragma once

#include <GLES3/gl3.h>

#include "engine/frames.h"
#include "engine/work_time.h"
#include "screens/dev/stage.h"

// What the measurements of the screens share: one window, and a grown city in it.

inline App& app() {
    static App& one = []() -> App& {
        use_data(Data::load("data"));
        return *new App({.title = "measurements", .display = false});
    }();
    return one;
}

/// For what is measured again and again: a software renderer draws for long, and counts for nothing here.
struct SmallWindow {
    SmallWindow() { app().window.resize(320, 180); }
    ~SmallWindow() { app().window.resize(1600, 900); }
};

inline dev::Stage& stage() {
    static dev::Stage& one = *new dev::Stage(app(), true);
    return one;
}

/// Of somebody who plays alone. Whoever measures a kingdom takes his place, and does so after all others.
inline dev::Player& town() {
    static dev::Player& player = stage().alone(
        {"fresh", "race=humans", "queues=2", "resv=900000,900000,900000,900000",
         "blv=town_hall:9,farm:8,sawmill:8,quarry:8,mine:7,academy:8,barracks:7,archery:7,stable:6,"
         "mage_tower:5,hospital:6,market:4,embassy:4,watchtower:4,wall:8",
         "build=farm,academy"});
    return player;
}

/// What the screens do in a frame before it is drawn.
template <class Change>
double work_in_frame(Change change) {
    constexpr double FRAME = 1 / 60.0;
    const double start = own_time();
    change();
    frames::pass(FRAME);
    app().controls.update();
    return own_time() - start;
}

/// Our own time of a frame, until it is handed to the graphics chip.
template <class Change>
double frame_time(Change change) {
    const double worked = work_in_frame(change);
    const bool drew = app().canvas.draw(frames::now());
    glFinish();  // so that a software renderer is not still busy when the next frame is measured
    return worked + (drew ? app().canvas.cost().own_seconds : 0);
}
inline double frame_time() {
    return frame_time([] {});
}
