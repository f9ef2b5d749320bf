#pragma once

#include "kingdom/spawn.h"

/// Puts onto an empty map all that a new kingdom begins with: behemoths and AI cities, gates, holy sites, and
/// the first camps and sources.
void found_kingdom(Kingdom& kingdom, SpawnRecord& record, std::int64_t now);
