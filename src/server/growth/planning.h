#pragma once

#include "server/growth/growth.h"
#include "server/keeper.h"

/// The side of a stored kingdom's map.
int side_of(const RealmRecord& stored);

/// The move that this start has to bring, if it was asked for and is still to be done; `now` is the time of
/// this machine's clock. Throws `Keeper::Refused` when it can't be done.
std::optional<Growth> planned_growth(const KeeperRules& rules, const RealmRecord& stored, std::int64_t now);

/// What such a move writes into players' records, so that they are known among those of the former kingdom.
std::string growth_mark(std::string_view tag);
/// Refuses a former kingdom that has got players of the new one: only half of it was brought back.
void check_growth_mark(std::string_view player, const RealmRecord& stored);
