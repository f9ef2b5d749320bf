#pragma once

#include "base/action.h"
#include "game/defence/shield.h"
#include "game/defence/wall.h"

/// What a player can do: `game/defence/actions.def` lists it.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/defence/actions.def"
#undef ACTION

}  // namespace action
