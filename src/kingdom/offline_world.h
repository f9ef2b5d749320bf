#pragma once

#include "kingdom/decor.h"
#include "kingdom/kingdom.h"

/// What stands around the player's city in the offline game, on an old map of one tile.
namespace offline_world {

/// Fills an empty map for a player of that race.
void generate(Kingdom& kingdom, Race race);

/// Adds the bands that walk around the home; `generate` does so itself.
void add_roamers(Kingdom& kingdom);

std::vector<Decor> decor(const Kingdom& kingdom);

}  // namespace offline_world
