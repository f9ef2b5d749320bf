/*
 * Converts density-independent sizes into canvas units. One `dp` gathers density and canvas size,
 * or the override, into a Screen, and the other does the arithmetic on it alone.
 */
#include "kit/scale.h"

#include <algorithm>

#include "engine/canvas.h"
#include "engine/device.h"

namespace {

constexpr double LEAST = 0.6, REFERENCE_DENSITY = 160;
constexpr double PHONE_SHORT_SIDE = 1080, LEAST_SHORT_SIDE = 100;

// Borrowed: the canvas has to live until another one or null is set.
const Canvas* shown = nullptr;

}  // namespace

void UI::set_canvas(const Canvas* canvas) { shown = canvas; }

double UI::dp(double v) {
    Screen screen{.density = device().density};
    if (shown) {
        const Vec2 size = shown->size();
        screen.short_side = std::min(size.x, size.y) * shown->scale();
        screen.height = size.y;
    }
    if (dpi_override > 0) {
        screen.density = dpi_override;
        screen.short_side = PHONE_SHORT_SIDE;
    }
    return dp(v, screen);
}

double UI::dp(double v, const Screen& screen) {
    const double least = LEAST * v;
    if (screen.short_side < LEAST_SHORT_SIDE || screen.density <= 0) return least;
    // For `v` 48 at density 320 that is 96 pixels; with a height of 720 units and a short side of
    // 1080 pixels it makes 64 units, above the least of 28.8.
    return std::max(v * screen.density / REFERENCE_DENSITY * screen.height / screen.short_side, least);
}
