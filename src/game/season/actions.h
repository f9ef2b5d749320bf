#pragma once

#include "base/action.h"
#include "game/season/pass.h"
#include "game/state.h"

/// What a player can do: `game/season/actions.def` lists it.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/season/actions.def"
#undef ACTION

}  // namespace action
