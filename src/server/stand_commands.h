#pragma once

#include "server/realm.h"

class Gate;

/// Commands with which testers bring a kingdom into any state at once, as its request "debug". Only a test
/// stand has them; `server/stand_commands.cpp` lists them all.
///
///     ["troops", {"infantry:1": 500}]
///     ["for", "Анна", "th", 8]        the same for another player
namespace stand {

/// What a command changes besides the player.
struct Kingdom {
    Realm& realm;
    Gate& gate;
};

/// Answers an object with `ok`.
json::Raw command(Kingdom kingdom, GameState& player, std::string_view arguments);

}  // namespace stand
