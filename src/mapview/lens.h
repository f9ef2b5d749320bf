#pragma once

#include "engine/camera.h"

/// How near and how far a kingdom can be looked at on one screen, and how far the camera may leave it. The
/// world is measured in map pixels.
struct MapLens {
    static constexpr double MAX_ZOOM = 1.6;

    Vec2 world;   ///< size of the kingdom
    Vec2 screen;  ///< size of the canvas
    bool is_big = false;

    /// A big kingdom fits on the screen, others fill it.
    double min_zoom() const;
    /// 0 shows the surroundings, 1 the land, 2 the kingdom.
    int level(double zoom) const;
    double level_zoom(int level) const;

    /// Held back where the land ends. Beyond it there is room for the HUD, which `pad` keeps at every zoom;
    /// else it vanishes towards the farthest one.
    Camera clamped(Camera camera, bool pad = true) const;
    Camera zoomed(Camera camera, double factor) const;
    /// The land follows the finger.
    Camera dragged(Camera camera, Vec2 motion) const;
};
