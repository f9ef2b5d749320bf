/*
 * Lets a running upgrade ask the alliance for help, if the player has one, the upgrade hasn't
 * asked yet, and it can't be finished for free.
 */
#include "game/city/help.h"

#include "content/game.h"
#include "game/city/buildings.h"
#include "game/city/speedups.h"

bool rules::can_ask_help(const GameState& state, BuildingId key) {
    const BuildEntry* const entry = building_queue_entry(state, key);
    return entry && !state.alliance.empty() && !entry->help_ask && !can_finish_free(state, key);
}

bool rules::ask_help(GameState& state, BuildingId key) {
    if (!can_ask_help(state, key)) return false;
    // `can_ask_help` has just found this entry, so the search can't come up empty.
    std::ranges::find(state.build_queue, key, &BuildEntry::key)->help_ask = true;
    state.touch();
    state.sound("help");
    return true;
}
