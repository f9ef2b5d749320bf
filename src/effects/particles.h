#pragma once

#include "engine/item.h"

// Small things that fly about where somebody fights, around a point, for a clock `t` in seconds. Fights with
// different seeds look different.

/// A soft light or cloud over a rectangle.
void draw_soft(Item& item, const Rect& area, const Colour& colour);
inline void draw_soft(Item& item, Vec2 c, Vec2 size, const Colour& colour) {
    draw_soft(item, {c.x - size.x / 2, c.y - size.y / 2, c.x + size.x / 2, c.y + size.y / 2}, colour);
}

void draw_dust(Item& item, Vec2 c, double t, int seed);
void draw_sparks(Item& item, Vec2 c, double t, int seed);

/// A small flame, which stands beside what fire has cost.
void draw_flame_sign(Item& item, Vec2 c, double height, float alpha);
