#pragma once

#include "kingdom/spawn.h"

/// Puts onto an empty map what never moves: behemoths and AI cities, gates, holy sites.
void lay_out(Kingdom& kingdom);

/// Puts there all that a new kingdom begins with: also the first camps and sources.
void found_kingdom(Kingdom& kingdom, SpawnRecord& record, std::int64_t now);
