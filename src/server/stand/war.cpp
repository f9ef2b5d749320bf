#include "server/war/war.h"

#include "base/format.h"
#include "server/stand/command.h"

// The war of kingdoms.

namespace {

using namespace stand;

War& war_of(const Server& server) { return *server.realm.service<War>(); }

WarMoveAnswer move_in(Server& server, GameState& player) { return war_of(server).move_in(player); }

/// The player's alliance belongs to that camp now.
Reply join_camp(Server& server, GameState& player, Id camp) {
    return {.ok = war_of(server).swear(player, camp)};
}

Done send_rivals(Server& server, GameState& player, std::int64_t seconds) {
    war_of(server).rivals_march_at(player.now() + seconds);
    return {};
}

constexpr Command WAR_COMMANDS[] = {
    {"war_move", 0, run<&move_in>},
    {"war_camp", 1, run<&join_camp>},
    {"war_ai", 0, run<&send_rivals>},
};

}  // namespace

std::span<const Command> stand::of_war() { return WAR_COMMANDS; }
