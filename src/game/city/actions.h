#pragma once

#include "base/action.h"
#include "game/city/buildings.h"
#include "game/city/help.h"
#include "game/city/hospital.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/city/speedups.h"
#include "game/city/troops.h"

/// What a player can do: `game/city/actions.def` lists it.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/city/actions.def"
#undef ACTION

}  // namespace action
