#pragma once

#include "engine/button.h"
#include "protocol/alliance.h"
#include "screens/shell/body.h"

// The pages of the alliance's window.

/// For whoever has none: those that he can join, and a new one.
void add_ways_in(Body& body);
/// Help, rallies, land, and who belongs to it.
void add_members(Body& body);
/// Its fort, what is under attack, rallies, and what has happened.
void add_war(Body& body);

// These show an `AllianceAffairs`.

void add_technologies(Body& body);
void add_shop(Body& body);
void add_gifts(Body& body);

struct AllianceRow;
/// Those with room come first, the largest of them on top.
std::vector<AllianceRow> best_first(std::vector<AllianceRow> alliances);

/// Entries of the log that call for defenders: attacks and losses of the last hour.
int alarms(const std::vector<AllianceNews>& log, std::int64_t now);

// What the pages share.

/// Without any, it says `none`.
void add_rallies(Body& body, const char* none);

/// Leads to a cell of the map; null when that lies on the other one.
std::unique_ptr<Button> map_button(Body& body, Vec2 cell, MapName map);
