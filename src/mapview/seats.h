#pragma once

#include "engine/item.h"
#include "kingdom/map_object.h"
#include "mapview/land.h"

// What seats things in painted ground, where light falls from the upper left. All is measured in map pixels.

/// Stones all around an ellipse, and tufts of grass before it. The same seed always scatters them alike.
void draw_stones(Item& item, Vec2 middle, Vec2 radius, int count, std::uint64_t seed, double tile);
void draw_tufts(Item& item, Vec2 middle, Vec2 radius, int count, std::uint64_t seed, bool is_dry,
                double tile);

/// Worn earth under an object whose picture has its middle at `at`.
void draw_seat(Item& item, const MapLand& land, const MapObject& object, Vec2 at, double size);

/// The shadow of such a picture.
void draw_cast_shadow(Item& item, const Texture& picture, Vec2 at, double size, float alpha);

/// What both cover.
Rect shaded_area(const Texture& picture, Vec2 at, double size);
