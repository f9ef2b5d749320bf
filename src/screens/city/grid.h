#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "base/geometry.h"
#include "content/ids.h"

/// Where things lie in a city. It is a square of cells seen from above at an angle: positions are in cells,
/// the world that the camera looks at is in pixels of the city's own pictures.
namespace city {

inline constexpr int N = 26;  ///< cells from wall to wall
inline constexpr double TW = 128, TH = 64;

/// From cells to the world, and back.
constexpr Vec2 iso(Vec2 p) { return {(p.x - p.y) * TW / 2, (p.x + p.y) * TH / 2}; }
constexpr Vec2 grid(Vec2 w) {
    const double a = w.x / (TW / 2), b = w.y / (TH / 2);
    return {(a + b) / 2, (b - a) / 2};
}

inline constexpr Vec2 CENTRE{N / 2.0, N / 2.0};
inline constexpr Vec2 GATE{N, N};

/// A building's own square of ground.
struct Slot {
    BuildingId key;
    Vec2 at;          ///< its middle
    double side = 3;  ///< in cells

    /// How far from its middle a point is, along the worse axis.
    double distance(Vec2 p) const { return std::max(std::abs(p.x - at.x), std::abs(p.y - at.y)); }
    bool holds(Vec2 p) const { return distance(p) <= side / 2; }
};

/// One for every building but the wall.
inline const std::array<Slot, 15> SLOTS{{{"town_hall", CENTRE, 5.6},
                                         {"academy", {5.5, 5.5}},
                                         {"mage_tower", {10.5, 5.5}},
                                         {"aerie", {5.5, 10.5}},
                                         {"barracks", {18.5, 5.5}},
                                         {"stable", {22.5, 5.5}},
                                         {"archery", {5.5, 18.5}},
                                         {"hospital", {10.5, 19.5}},
                                         {"farm", {20, 15.5}},
                                         {"sawmill", {23.5, 15.5}},
                                         {"quarry", {23.5, 19.5}},
                                         {"mine", {15.5, 20.5}},
                                         {"market", {22.5, 10}},
                                         {"embassy", {18.8, 23.2}},
                                         {"watchtower", {6, 23}}}};

/// Null for the wall.
const Slot* slot_of(BuildingId key);

/// The corners of a square of ground in the world: top, right, bottom, left.
std::array<Vec2, 4> diamond(Vec2 middle, double side);

struct Road {
    Vec2 from, to;

    Vec2 way() const { return (to - from).normalised(); }
    double length() const { return from.distance(to); }
    double distance(Vec2 p) const { return geometry::segment_distance(p, from, to); }
};

inline constexpr std::array<Road, 5> ROADS{{{{16.5, 16.5}, {25.6, 25.6}},
                                            {{9.5, 13}, {1.2, 13}},
                                            {{13, 9.5}, {13, 1.2}},
                                            {{13, 16.5}, {13, 24.5}},
                                            {{16.5, 13}, {24.5, 13}}}};
/// Out through the gate, over the bridge and on, farther than the camera sees on a screen of any shape.
inline constexpr Road GATE_ROAD{{25.4, 25.4}, {72, 72}};

inline constexpr double MOAT = 2.2;  ///< from the wall to the middle of the moat
inline constexpr double MOAT_W = 1.7;

}  // namespace city
