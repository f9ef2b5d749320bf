#pragma once

#include <string>

#include "engine/item.h"

/// What the quest guide draws at the point where something is to be done. `now` lets it move.
namespace guide_drawing {

/// Over a place, with a ring around it.
void arrow_down(Item& item, Vec2 point, double now);
/// Beside the plaque with the task.
void arrow_left(Item& item, Vec2 point, double now);
/// What stands there.
void caption(Item& item, Vec2 point, const std::string& text);
/// What the mentor says of it, within the width of the screen.
void bubble(Item& item, Vec2 point, double screen, const std::string& text, const Texture& face);

/// A face, cut to a disc.
void face(Item& item, Vec2 centre, double radius, const Texture& face);

}  // namespace guide_drawing
