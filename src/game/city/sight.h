#pragma once

#include "game/state.h"

// What the player sees of the map, and which land is his.

namespace rules {

/// Opens the fog around a point, in cells. Tells whether that showed anything new.
bool reveal(GameState& state, Vec2 point, double radius);
void reveal_home(GameState& state);
bool is_revealed(const GameState& state, Vec2 point);

/// Fits the fog to the map that the city stands on, keeping what was seen.
void fog_fit(GameState& state);
/// Takes over what the server tells. Its grid can be that of another map or chunk size.
void take_fog(GameState& state, const FogNews& news);

/// Near the city, or near a flag or fort of the alliance.
bool in_territory(const GameState& state, Vec2 point);

}  // namespace rules
