#pragma once

#include <span>
#include <string_view>

#include "game/state.h"

/// Something that a simulated player would like to do whenever he looks at his game.
struct Wish {
    std::string_view name;
    bool (*come_true)(GameState& state);  ///< does one thing; false when there is nothing of the kind to do
    bool is_reward = false;
};

/// What every player wants, the dearest first.
std::span<const Wish> wishes();
