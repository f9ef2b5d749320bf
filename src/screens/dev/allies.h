#pragma once

#include "protocol/social.h"
#include "screens/dev/kingdom_news.h"

class StandIn;

// The player's allies, what they do, and who leads the kingdom: for pictures, tests and measurements.

namespace dev {

class Stage;

/// With as many members as there can be.
AllianceView full_alliance();
/// The player belongs to it from now on.
void join(Stage& stage, AllianceView alliance);
/// Some lines in the kingdom's room, and two in that of the alliance.
void talk(StandIn& kingdom);
/// A hundred lines, as long as they can be.
void talk_much(StandIn& kingdom);

/// With all that there can be: a market, technologies, things to buy, chests and news.
AllianceSocialView alliance_life(std::int64_t now);

/// Each has a hundred places, and can have a leader of that name.
void serve_all_boards(StandIn& kingdom, const GameState& player, const std::string& first = {});

}  // namespace dev
