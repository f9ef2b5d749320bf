#pragma once

#include "game/events.h"
#include "game/state.h"

class Water;

// Cities of computers raid the player: in revenge, when he has beaten them, and one of them again and again.

namespace rules {

/// Sends a raid on its way; `why` is told to the player.
void launch_ai_attack(GameState& state, AiCityId city, std::int64_t t, std::string why);
void offer_raids(const GameState& state, NextEvent& next);

/// In cells a minute. No bonus counts.
double ai_speed(const Army& army);
/// The way with at most so many points. It goes on crossing rivers and ridges where it did.
std::vector<Vec2> cap_path(std::vector<Vec2> path, std::size_t most, const Water& water);

/// Where a raid is: how far, from 0 to 1, and what is left of its way.
double incoming_k(const IncomingRaid& raid, double at);
std::vector<Vec2> incoming_path_left(const GameState& state, const IncomingRaid& raid, double at);
/// Where it meets the city.
Vec2 incoming_edge(const GameState& state, const IncomingRaid& raid);

}  // namespace rules
