#pragma once

#include "base/action.h"
#include "game/march/orders.h"
#include "game/march/presets.h"
#include "game/march/report_head.h"
#include "game/march/sending.h"

/// What a player can do: `game/march/actions.def` lists it.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/march/actions.def"
#undef ACTION

}  // namespace action
