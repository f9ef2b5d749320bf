#include "screens/hud/ring_layout.h"

#include <algorithm>

namespace {

using ring_layout::BOX;
using ring_layout::RADIUS;
using ring_layout::Scene;

constexpr double BELOW = 70, ABOVE = -110;       ///< from the army to the middle of the buttons
constexpr double FLIPS = 150, FLIPS_BACK = 190;  ///< from the lower edge of the screen
constexpr double STEP = 40;
constexpr int MOST_STEPS = 2;

double width_of(const Scene& scene) { return BOX.x * scene.buttons; }

Rect row_at(const Scene& scene, double first, double y) {
    return Rect::sized(first - BOX.x / 2, y - RADIUS, width_of(scene), BOX.y);
}

bool meets(const Rect& row, const std::vector<Rect>& others) {
    return std::ranges::any_of(others, [&row](const Rect& other) { return other.overlaps(row); });
}

double above(const Scene& scene) {
    constexpr double FROM_PLATE = 8 + 58;
    const Rect plate = scene.plate && !scene.plate->empty()
                           ? *scene.plate
                           : Rect::sized(scene.army.x - 60, scene.army.y - 110, 120, 32);
    return std::min(scene.army.y + ABOVE, plate.top - FROM_PLATE);
}

int steps_down(const Scene& scene, double y) {
    const double first = scene.army.x - width_of(scene) / 2 + BOX.x / 2;
    for (int step = 0; step < MOST_STEPS; ++step)
        if (!meets(row_at(scene, first, y + STEP * step), scene.plates)) return step;
    return MOST_STEPS;
}

std::optional<double> free_shift(const Scene& scene, double first, double y) {
    constexpr double FARTHEST = 240;
    for (double far = 0; far <= FARTHEST; far += STEP) {
        for (const double shift : {far, -far}) {
            const Rect row = row_at(scene, first + shift, y);
            const bool inside =
                row.left >= scene.margins.left && row.right <= scene.screen.x - scene.margins.right;
            if (inside && !meets(row, scene.taken)) return shift;
        }
    }
    return {};
}

/// From the buttons to the army, when they had to go far from it.
std::optional<std::pair<Vec2, Vec2>> tail(Vec2 army, const Rect& backing, double zoom) {
    constexpr double NEAR = 120, FROM_ARMY = 34;
    const Vec2 near{math::clamp(army.x, backing.left, backing.right),
                    math::clamp(army.y, backing.top, backing.bottom)};
    if (near.distance(army) <= NEAR) return {};
    return std::pair(near, army + (near - army).normalised() * (FROM_ARMY * zoom));
}

}  // namespace

std::optional<ring_layout::Place> ring_layout::place(const Scene& scene, Memory& memory) {
    const Vec2 army = scene.army, screen = scene.screen;
    if (!Rect{0, 0, screen.x, screen.y}.contains(army)) return {};
    const double zoom = math::clamp(scene.zoom, 0.6, 1);
    const double below = army.y + BELOW * zoom;
    if (below > screen.y - FLIPS) memory.up = true;
    if (below < screen.y - FLIPS_BACK) memory.up = false;

    double y = below;
    if (memory.up) {
        y = above(scene);
    } else if (scene.fights) {
        if (!memory.step) memory.step = steps_down(scene, y);
        y += STEP * *memory.step;
    }
    const double between = BOX.x * (scene.buttons - 1);
    const double leftmost = scene.margins.left + BOX.x / 2;
    const double first =
        math::clamp(army.x - between / 2, leftmost,
                    std::max(leftmost, screen.x - scene.margins.right - BOX.x / 2 - between));
    y = math::clamp(y, scene.margins.top + RADIUS, screen.y - scene.margins.bottom - RADIUS);

    const std::optional<double> shift = free_shift(scene, first, y);
    if (!shift) return {};
    Place place{row_at(scene, first + *shift, y), {first + *shift, y}, {}};
    place.tail = tail(army, place.backing(), zoom);
    return place;
}
