#pragma once

#include <optional>

#include "engine/matrix.h"

/// Looks at the world: `position` stands in the middle of the canvas, moved by `offset` (a quake, say), and
/// is drawn `zoom` times as large. What is seen never reaches beyond the limits as long as they are large
/// enough.
struct Camera {
    Vec2 position;
    double zoom = 1;
    Vec2 offset;
    std::optional<Rect> limits;

    bool operator==(const Camera&) const = default;

    /// From the world to a canvas of this size. Without a camera, one is the other.
    Matrix view(Vec2 canvas) const;
};
