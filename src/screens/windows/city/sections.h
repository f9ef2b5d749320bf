#pragma once

#include "game/queues.h"
#include "screens/shell/body.h"

/// What the window of a building holds for that building alone. Each section stands in a file of its own.
namespace section {

/// What a building makes, and what waits in it.
void production(Body& body, Column& column, BuildingId key);
void training(Body& body, Column& column, BuildingId building, TroopType type);
void research(Body& body, Column& column);
void hospital(Body& body, Column& column);
void wall(Body& body, Column& column);
void embassy(Body& body, Column& column);
void watchtower(Body& body, Column& column);
void market(Body& body, Column& column);
void town_hall(Body& body, Column& column);

/// A rule of the game, and a button that tells it once more.
std::unique_ptr<Control> rule(Body& body, std::string text, double size, const Colour& colour);

/// Work that is under way, with speedups for it. `ref` is the building that is built or that trains.
void timer(Body& body, Column& column, std::string title, QueueKind kind, BuildingId ref = {});

}  // namespace section
