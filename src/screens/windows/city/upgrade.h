#pragma once

#include "content/ids.h"
#include "screens/shell/body.h"

/// How the player raises a building to its next level.
namespace upgrade {

/// A building whose own sections are so long that its button stands beside them.
bool is_heavy(const GameState& game, BuildingId key);

std::unique_ptr<Control> button(Body& body, BuildingId key);

/// What the next level needs, costs and brings.
void add_next_level(Body& body, Column& column, BuildingId key);

}  // namespace upgrade
