#pragma once

#include <span>
#include <string>

#include "engine/item.h"

/// What the quest guide draws at the point where something is to be done. `now` lets it move.
namespace guide_drawing {

/// Over a place, with a ring around it.
void arrow_down(Item& item, Vec2 point, double now);
/// All that they cover while they move.
Rect arrow_area(Vec2 point);
/// Beside the plaque with the task.
void arrow_left(Item& item, Vec2 point, double now);
/// What stands there.
void caption(Item& item, Vec2 point, const std::string& text);
Rect caption_area(Vec2 point, const std::string& text);

/// What the mentor says of it.
void bubble(Item& item, const Rect& place, const std::string& text, const Texture& face);
Vec2 bubble_size(const std::string& text);
/// Where something of that size stands as near to the point as it can, on the screen and on nothing that is
/// taken.
Rect free_place(Vec2 point, Vec2 size, Vec2 screen, std::span<const Rect> taken);

/// A face, cut to a disc.
void face(Item& item, Vec2 centre, double radius, const Texture& face);

}  // namespace guide_drawing
