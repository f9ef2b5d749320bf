#pragma once

#include "content/buildings.h"
#include "screens/shell/body.h"

/// What a building's next level waits for.
namespace needs {

/// "Сначала ратуша 3", or "✔ Ратуша 3" once it stands. `is_new`: the building itself doesn't stand yet.
std::string text(const GameState& game, const Requirement& need, bool is_met, bool is_new);

/// In a few lines.
void add_short(Column& column, const GameState& game, BuildingId key);
/// With a way to each building. What comes true while the window is open stays in the list, ticked.
void add(Body& body, Column& column, BuildingId key);

}  // namespace needs
