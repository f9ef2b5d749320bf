#pragma once

#include <functional>
#include <variant>

#include "engine/controls.h"
#include "game/season/arena.h"
#include "screens/shell/shell.h"

/// What a fight in the arena came to, for the card at its end.
struct ArenaOutcome {
    /// A stage of the expedition.
    struct Stage {
        int stars = 0;
        Reward reward;  ///< empty when its stars had been won before
    };
    /// A fight with another player, and what has become of the player's rating.
    struct Duel {
        int rating = 0, delta = 0;
        bool defended = false;  ///< the other one had called him
    };

    bool win = false;
    std::variant<Stage, Duel> fought;
    /// What the kingdom says to it. Without its word there is no card, and one that was refused ends at once.
    enum class Word : std::uint8_t { awaited, agreed, refused };
    std::function<Word()> word = [] { return Word::agreed; };
};

/// A fight in the arena over the whole screen, and then its result. Nothing else is seen or heard meanwhile:
/// the screen asks whether it is there.
namespace arena {

/// Instead of one that still runs, and of the open window. It can begin at a later second of the fight.
void open_replay(Shell& shell, Controls& controls, ArenaReplay replay, ArenaOutcome outcome, double from = 0);

/// What it lies on, or null.
Control* layer(const Controls& controls);
/// Presses what leads on: past the fight, or out of its result.
void go_on(Controls& controls);
void close(Controls& controls);

}  // namespace arena
