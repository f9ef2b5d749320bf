#pragma once

#include "kingdom/kingdom.h"

/// A piece of scenery that nobody can touch: some trees, or a mountain.
struct Decor {
    Vec2 at;
    double scale = 1;
    bool mountain = false;
};

/// The scenery of a kingdom. It covers the forest, where there is one; else it is scattered, and what players
/// build takes the place of some pieces, for as long as it stands.
std::vector<Decor> decor(const Kingdom& kingdom);
bool has_room(const Kingdom& kingdom, const Decor& piece);

/// Scattered scenery, clear of rivers, ridges and the given cells.
std::vector<Decor> scattered_decor(const Kingdom& kingdom, int attempts, std::vector<Vec2> busy = {});
/// Whether a point lies on the ground around a city that stays free of it.
bool is_before_city(Vec2 city, Vec2 p);
