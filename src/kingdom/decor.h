#pragma once

#include "kingdom/kingdom.h"

/// A piece of scenery that nobody can touch: some trees, or a mountain.
struct Decor {
    Vec2 at;
    double scale = 1;
    bool mountain = false;
};

/// The scenery of a kingdom. It covers the forest, where there is one.
std::vector<Decor> decor(const Kingdom& kingdom);

/// Scattered scenery, clear of rivers, ridges, objects and the given cells, and of the ground around cities.
std::vector<Decor> scattered_decor(const Kingdom& kingdom, int attempts, std::span<const Vec2> cities,
                                   std::vector<Vec2> busy = {});
