/*
 * Turns a camera into a world-to-canvas matrix, first pulling its middle inside the limits.
 */
#include "engine/camera.h"

Matrix Camera::view(Vec2 canvas) const {
    const Vec2 half = canvas / (2 * zoom);
    // Limits narrower than the view are centred: 0 to 100 with a half of 80 gives 50.
    const auto within = [](double middle, double half, double low, double high) {
        if (high - low < 2 * half) return (low + high) / 2;
        return middle - half < low ? low + half : middle + half > high ? high - half : middle;
    };
    Vec2 middle = position + offset;
    if (limits)
        middle = {within(middle.x, half.x, limits->left, limits->right),
                  within(middle.y, half.y, limits->top, limits->bottom)};
    return {{zoom, 0}, {0, zoom}, canvas / 2 - middle * zoom};
}
