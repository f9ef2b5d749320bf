#pragma once

#include "screens/shell/body.h"

// The pages of the alliance's window.

/// For whoever has none: those that he can join, and a new one.
void add_ways_in(Body& body);
/// Help, rallies, land, and who belongs to it.
void add_members(Body& body);

struct AllianceRow;
/// Those with room come first, the largest of them on top.
std::vector<AllianceRow> best_first(std::vector<AllianceRow> alliances);
