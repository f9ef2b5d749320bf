#pragma once

#include <optional>
#include <span>

#include "game/state.h"
#include "staging/dev_words.h"

// Known moments of a game, so that nobody has to play up to them.

namespace staging {

/// What to look at on the map.
struct Sight {
    Vec2 cell;                     ///< in the middle
    std::optional<int> level = 0;  ///< of the zoom, 0 being the nearest one
    double zoom = 0;               ///< above 0: exactly this one
    std::vector<Id> selected = {};
    std::optional<Vec2> order = {};  ///< a finger draws one from the selected army to there
};

/// A game that nobody has seen yet, the words that change it, and what to look at then.
struct Staged {
    GameState& game;
    const DevWords& words;
    std::optional<Sight> sight = {};
};

struct State {
    std::string_view name;
    void (*stage)(Staged&);
};
/// All there are.
std::span<const State> states();

/// Brings an offline game into the state of that name. One that nobody knows is a town of some days. Throws
/// `std::runtime_error` when the land lacks what the state is about, or its army cannot go.
void set_up(Staged& staged, std::string_view name);

/// Every fight of the player's armies is over at once, except for those in the field.
void settle_fights(GameState& game);

}  // namespace staging
