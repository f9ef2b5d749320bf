#pragma once

#include "game/march/battle_report.h"
#include "screens/shell/body.h"
#include "screens/windows/army/report_text.h"

// What stands in the window of a report, by what it tells of.

void battle_page(Body& body, const Report& report);
/// One of whose battle nothing is known but its outcome.
void plain_page(Body& body, const Report& report);
void garrison_page(Body& body, const Report& report);
void scout_page(Body& body, const Report& report);
void note_page(Body& body, const Report& report);

// Parts that several of them have.

std::unique_ptr<Control> report_line(const ReportLine& line, double size = 22);
/// "• " and what came of it in words.
void add_outcome(Body& body, const Report& report);
/// What was won, or taken from the player; and what the hero has learned.
std::unique_ptr<Control> loot_row(const Report& report, bool with_loot);
/// Critical hits and the like, and the course of the battle, second by second.
void add_details(Body& body, const Report& report);
void add_events(Body& body, const Report& report);
void add_counters(Body& body, const Report& report);
void add_troops_of(Body& body, const Report& report, const std::vector<TroopRow>& rows, Race race,
                   bool is_own);
/// Both commanders, face to face.
std::unique_ptr<Control> sides_row(const Report& report);
std::unique_ptr<Control> rally_table(const BattleReport& battle);
