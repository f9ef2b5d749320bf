#pragma once

#include "base/action.h"
#include "game/progress/activity.h"
#include "game/progress/expeditions.h"
#include "game/progress/login.h"
#include "game/progress/quests.h"
#include "game/progress/rookie.h"
#include "game/progress/ruler.h"
#include "game/progress/shop.h"

/// What a player can do: `game/progress/actions.def` lists it.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/progress/actions.def"
#undef ACTION

}  // namespace action
