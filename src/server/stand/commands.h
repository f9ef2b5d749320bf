#pragma once

#include "server/realm.h"

class Gate;

/// Commands with which testers bring a kingdom into any state at once, as its request "debug". Only a test
/// stand has them; each file here lists those of its subject at its end.
///
///     ["troops", {"infantry:1": 500}]
///     ["for", "Анна", "th", 8]        the same for another player
namespace stand {

/// What a command can change besides the player.
struct Server {
    Realm& realm;
    Gate& gate;
};

/// Answers an object with `ok`.
json::Raw command(Server server, GameState& player, std::string_view arguments);

}  // namespace stand
