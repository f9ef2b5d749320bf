#pragma once

#include "content/rewards.h"
#include "screens/hud/top_bar.h"

/// Lets icons of a reward fly over the HUD, from a point of the canvas to where each resource is counted.
/// What is counted nowhere stays.
void fly_reward(Control& overlay, const GameState& game, const TopBar& counted, const Reward& reward,
                Vec2 from);
