/*
 * Finds out which building a tap means. The point is tested against plots on the grid and solid
 * pixels of pictures, and among several hits the one standing lowest on the screen wins. The
 * guide's building goes before all others, and the wall is tried last.
 */
#include "screens/city/taps.h"

#include <cmath>
#include <limits>

#include "game/city/buildings.h"
#include "screens/city/plan.h"

namespace city {

namespace {

constexpr double CLEAR_EDGE = 0.12;  ///< of a picture's sides and top, where taps mean something else

bool meets_picture(const CitySprite& sprite, Vec2 w) {
    const Rect all = sprite.picture();
    const double side = all.width() * CLEAR_EDGE, top = all.height() * CLEAR_EDGE;
    return Rect{all.left + side, all.top + top, all.right - side, all.bottom}.contains(w) && sprite.opaque(w);
}

bool on_wall(Vec2 g) { return std::abs(outside_wall(g)) < 1; }

/// The one that stands lowest on the screen, and so in front.
struct Foremost {
    BuildingId key;
    double y = -std::numeric_limits<double>::infinity();

    void meet(const Standing& standing) {
        // On equal feet the one met first stays.
        if (standing.sprite->anchor().y <= y) return;
        key = standing.key;
        y = standing.sprite->anchor().y;
    }
};

}  // namespace

BuildingId tapped(Vec2 w, std::span<const Standing> buildings, BuildingId guided, bool on_arrow) {
    const Vec2 g = grid(w);
    Foremost best, hidden;
    BuildingId guide;
    for (const Standing& standing : buildings) {
        const bool built = standing.sprite->visible();
        const Slot* const slot = slot_of(standing.key);
        const bool on_plot = !built && slot && slot->holds(g);
        // The arrow counts only for a building in the list, but then it wins even over one
        // standing in front.
        if (standing.key == guided && (on_arrow || on_plot)) guide = guided;
        if (on_plot)
            best.meet(standing);
        else if (meets_picture(*standing.sprite, w))
            (built ? best : hidden).meet(standing);
    }
    if (!guide.empty()) return guide;
    if (!best.key.empty()) return best.key;
    if (!hidden.key.empty()) return hidden.key;
    return on_wall(g) ? rules::WALL : BuildingId();
}

bool on_guide(const std::optional<CityGuide>& guide, Vec2 on_screen) {
    if (!guide || !guide->arrow) return false;
    const Vec2 d = on_screen - *guide->arrow;
    // The box reaches 60 to both sides of the tip, 150 above it and 60 below, since y grows
    // downwards.
    return std::abs(d.x) <= 60 && d.y >= -150 && d.y <= 60;
}

}  // namespace city
