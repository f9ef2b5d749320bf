#pragma once

#include "engine/animation.h"
#include "engine/control.h"

// Movements of what has just appeared. They begin at a moment of `frames::now`: a window that is filled anew
// meanwhile goes on with them, and one that is filled later shows everything at rest.

namespace reveal {

/// Calls `move` with the seconds that have passed, until the last one.
void play(Control& control, double since, double seconds, Animation::Apply move);

/// Fades in and grows to its size, swinging a little beyond it.
void pop(Control& control, double since, double delay = 0);
/// Shrinks from a larger size to its own.
void land(Control& control, double since);
/// A light that fades.
void flash(Control& control, double since);

}  // namespace reveal
