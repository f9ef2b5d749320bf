#pragma once

#include "engine/canvas.h"
#include "engine/device.h"

/// How much of a canvas the device's keyboard covers from below, in units. The layer of who types rises above
/// it.
inline double keyboard_height(const Canvas& canvas) { return device().keyboard_height / canvas.scale(); }
