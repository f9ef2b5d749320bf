#pragma once

#include <span>
#include <vector>

#include "base/geometry.h"

/// The land on which a player's armies walk faster: around his city, and around the flags and forts of his
/// alliance.
struct Territory {
    struct Circle {
        Vec2 at;
        double radius = 0;
    };
    std::vector<Circle> circles;

    bool holds(Vec2 p) const;
};

// How long an army takes for its way, measured in cells: those in its territory count less. Ways have at
// least one point.

double path_cost(std::span<const Vec2> path, const Territory& territory);

/// The share of the way's length that lies in the territory.
double path_bonus(std::span<const Vec2> path, const Territory& territory);

/// Where the army is once a share of the cost lies behind it, and which point of the way it has passed last.
struct Along {
    Vec2 at;
    std::size_t leg = 0;
};
Along along_cost(std::span<const Vec2> path, double share, const Territory& territory);
