#pragma once

#include "engine/camera.h"
#include "screens/city/grid.h"

/// How the player looks at his city.
namespace city {

inline constexpr double LEAST_ZOOM = 0.38, MOST_ZOOM = 1.3;

/// With its middle over the city, so that there is always something to see.
constexpr Camera clamped(Camera camera) {
    const Rect room{iso({0, N}).x + 300, iso({2, 2}).y, iso({N, 0}).x - 300, iso({N - 1, N - 1}).y};
    camera.position = {math::clamp(camera.position.x, room.left, room.right),
                       math::clamp(camera.position.y, room.top, room.bottom)};
    return camera;
}

constexpr Camera zoomed(Camera camera, double factor) {
    camera.zoom = math::clamp(camera.zoom * factor, LEAST_ZOOM, MOST_ZOOM);
    return clamped(camera);
}

/// The city follows the finger.
constexpr Camera dragged(Camera camera, Vec2 motion) {
    camera.position = camera.position - motion / camera.zoom;
    return clamped(camera);
}

/// Where everybody begins: over the town hall.
constexpr Camera first_look() {
    return {.position = iso(CENTRE) - Vec2{0, 50},
            .zoom = 0.56,
            .offset = {},
            .limits = Rect{iso({0, 38}).x, iso({-10, -10}).y, iso({38, 0}).x, iso({36, 36}).y}};
}

}  // namespace city
