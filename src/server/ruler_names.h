#pragma once

#include "protocol/reply.h"
#include "server/realm.h"

// What rulers of a kingdom are called: no two have names that people would take for the same.

/// The name of a new player: what he wished for, or another where it is taken or no good.
std::string name_for_newcomer(const Realm& realm, std::string_view wish);

/// Gives a ruler another name, once.
Reply rename(Realm& realm, GameState& player, std::string_view wish);
