#pragma once

#include <GLES3/gl3.h>

#include "engine/canvas.h"
#include "engine/work_time.h"

/// The canvas on which everything is measured, without a display.
inline Canvas& canvas() {
    static Window& window = *new Window({.title = "measurements", .display = false});
    static Canvas& one = *new Canvas(window);
    return one;
}

/// Changes the scene and draws it. Answers the seconds that this took ourselves, without the graphics chip.
template <class Change>
double work_of_frame(Change change) {
    const double start = work_time();
    change();
    const double changed = work_time() - start;
    canvas().draw(0);
    glFinish();  // so that a software renderer is not still busy when the next frame is measured
    return changed + canvas().cost().own_seconds;
}
