#pragma once

#include <array>
#include <cmath>
#include <optional>

#include "kingdom/water.h"

/// The way through a gate: where somebody is who comes near it. All is measured in cells.
struct GatePassage {
    static constexpr double FRONT = 0.6, BACK = 0.6;  ///< of the door's line, where one stands in the door
    static constexpr double DOOR_HALF = 1.25, DOOR_UP = 1.6;  ///< its breadth along the wall, and its height
    static constexpr double WALL_HALF = 4.5;                  ///< so far the walls reach to both sides
    static constexpr double SIDE_K = 0.35;
    static constexpr double HYST = 0.1;

    Vec2 door;
    Vec2 forward;  ///< towards the viewer, or to the right

    GatePassage(Vec2 p, Vec2 a, Vec2 b) : door(p), forward((b - a).normalised()) {
        if (forward.y < 0 || (forward.y == 0 && forward.x < 0)) forward = -forward;
    }

    /// It leads across the screen: one sees neither its front nor its back.
    bool is_seen_from_side() const { return std::abs(forward.y) < SIDE_K; }
    double along(Vec2 at) const { return (at - door).dot(forward); }
    double across(Vec2 at) const { return std::abs((at - door).dot(forward.normal())); }

    /// Whether its walls hide who stands there.
    bool covers(Vec2 at) const {
        if (across(at) > WALL_HALF) return false;
        return is_seen_from_side() ? std::abs(along(at)) <= FRONT : along(at) <= FRONT + HYST;
    }

    /// The doorway as it is seen; from the side there is none.
    std::optional<std::array<Vec2, 4>> hole() const {
        if (is_seen_from_side()) return {};
        const Vec2 sill = door + forward * FRONT, half = forward.normal() * DOOR_HALF, up{0, -DOOR_UP};
        return std::array{sill - half, sill + half, sill + half + up, sill - half + up};
    }

    enum class Phase : std::uint8_t { before, door, behind };
    Phase phase(Vec2 at) const {
        const double depth = along(at);
        return depth > FRONT + HYST ? Phase::before : depth >= -BACK ? Phase::door : Phase::behind;
    }
};
