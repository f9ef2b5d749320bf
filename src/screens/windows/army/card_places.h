#pragma once

#include "base/geometry.h"

/// Where cards stand over the map. Points are on the screen.
namespace card_places {

/// Beside what it is about, on the side that has more room. The HUD begins at `right`.
Vec2 beside(Vec2 target, Vec2 card, Vec2 screen, double right);
/// At the lower edge, or at the upper one where it would hide the army.
Vec2 clear_of(std::optional<Vec2> army, Vec2 card, Vec2 screen);

}  // namespace card_places
