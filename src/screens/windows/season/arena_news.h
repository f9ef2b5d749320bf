#pragma once

#include "protocol/social.h"
#include "screens/shell/body.h"

/// What the kingdom has told of the arena. All windows share it until the player's session ends.
struct ArenaNews {
    std::shared_ptr<const ArenaView> view;  ///< the last one that came, or null
    double told_at = 0;                     ///< in seconds of the game
    std::string refusal;                    ///< why there is nothing newer, or ""
    bool is_cut = false;                    ///< there was no connection then
    double asked_at = -1e9;
    Signal<> changed;
};
std::shared_ptr<ArenaNews> arena_news(Body& body);

/// Asks the kingdom. Unless something has just changed there, what was asked a moment ago is new enough.
void ask_arena(Shell& shell, const std::shared_ptr<ArenaNews>& news, bool has_changed = false);
