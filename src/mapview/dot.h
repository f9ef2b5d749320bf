#pragma once

#include "engine/item.h"

// Small signs that stay smooth at every zoom, and cost no more than a picture.

/// A white disc, and a white shield with a flat top.
const Texture& dot();
const Texture& shield();

void draw_dot(Item& item, Vec2 centre, double radius, const Colour& colour);
/// The radius leads to the middle of the ring's width.
void draw_ring(Item& item, Vec2 centre, double radius, double width, const Colour& colour);
