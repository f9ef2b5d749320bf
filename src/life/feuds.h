#pragma once

#include <span>

#include "base/random.h"
#include "game/state.h"
#include "net/net.h"

/// Something that simulated players do to each other, or for each other.
struct Feud {
    std::string_view name;
    /// False when there was nothing of the kind to do. The player knows what his client does: his own game,
    /// and through `net` the others.
    Task<bool> (*come)(GameState& game, Net& net, Random& luck);
};

std::span<const Feud> feuds();
const Feud& feud_named(std::string_view name);
