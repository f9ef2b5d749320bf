#pragma once

#include <optional>
#include <vector>

#include "engine/box.h"

/// Where the buttons around a selected army stand. All on the canvas.
namespace ring_layout {

inline constexpr Vec2 BOX{104, 90};  ///< of one button with its caption
inline constexpr double RADIUS = 32;

/// What is around the army.
struct Scene {
    Vec2 army;
    int buttons = 2;
    double zoom = 1;  ///< of the map
    Vec2 screen;
    Sides margins;              ///< of the screen, which the buttons leave free
    std::vector<Rect> taken;    ///< by the HUD
    std::optional<Rect> plate;  ///< with the army's name
    bool fights = false;        ///< then the plates of those around it stay readable
    std::vector<Rect> plates;
};

/// What holds on while the army moves, so that the buttons don't jump.
struct Memory {
    bool up = false;          ///< they stand above it
    std::optional<int> step;  ///< by which they give way to plates
};

struct Place {
    Rect row;                                   ///< that all buttons take
    Vec2 first;                                 ///< middle of the first one
    std::optional<std::pair<Vec2, Vec2>> tail;  ///< leads to an army that is far away

    Rect backing() const { return {row.left, row.top - 8, row.right, row.bottom + 4}; }
};
/// Nothing where there is no room, and for an army that isn't seen.
std::optional<Place> place(const Scene& scene, Memory& memory);

}  // namespace ring_layout
