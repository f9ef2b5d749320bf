#include "mapview/lens.h"

#include <algorithm>

#include "engine/box.h"

namespace {

constexpr double LEVEL_ZOOMS[] = {1, 0.45, 0.16};
constexpr double NEAR_FROM = 0.7, FARTHEST = 0.15;
/// On a big kingdom the last level begins here.
constexpr double BIG_KINGDOM_ZOOM = 0.12;
constexpr Sides HUD_PAD{330, 250, 120, 140};

double held(double at, double half, double size, double before, double after) {
    if (size + before + after <= 2 * half) return size / 2;
    return math::clamp(at, half - before, size - half + after);
}

}  // namespace

double MapLens::min_zoom() const {
    if (world.x <= 0 || world.y <= 0) return FARTHEST;
    const double across = screen.x / world.x, down = screen.y / world.y;
    return is_big ? std::min(across, down) : std::max({across, down, FARTHEST});
}

int MapLens::level(double zoom) const {
    if (zoom >= NEAR_FROM) return 0;
    if (is_big) return zoom >= BIG_KINGDOM_ZOOM ? 1 : 2;
    constexpr double WIDE_LAND = 0.25, WIDE_LAND_FROM = 0.27;
    const double least = min_zoom();
    return zoom >= (least <= WIDE_LAND ? WIDE_LAND_FROM : (least + LEVEL_ZOOMS[1]) / 2) ? 1 : 2;
}

double MapLens::level_zoom(int level) const {
    const double least = min_zoom();
    return is_big && level == 2 ? least : std::max(LEVEL_ZOOMS[level], least);
}

Camera MapLens::clamped(Camera camera, bool pad) const {
    const double zoom = std::max(camera.zoom, 0.01), least = min_zoom();
    const double share = pad ? 1 : math::clamp((zoom - least) / (0.6 * least), 0, 1);
    const Vec2 half = screen / (2 * zoom);
    const auto margin = [&](double pixels) { return pixels * share / zoom; };
    camera.position = {held(camera.position.x, half.x, world.x, margin(HUD_PAD.left), margin(HUD_PAD.right)),
                       held(camera.position.y, half.y, world.y, margin(HUD_PAD.top), margin(HUD_PAD.bottom))};
    return camera;
}

Camera MapLens::zoomed(Camera camera, double factor) const {
    camera.zoom = math::clamp(camera.zoom * factor, min_zoom(), MAX_ZOOM);
    return clamped(camera, false);
}

Camera MapLens::dragged(Camera camera, Vec2 motion) const {
    camera.position = camera.position - motion / camera.zoom;
    return clamped(camera);
}
