#pragma once

#include "base/action.h"
#include "game/heroes/artifacts.h"
#include "game/heroes/heroes.h"
#include "game/heroes/levels.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/skill_hall.h"
#include "game/heroes/summons.h"
#include "game/heroes/talents.h"

/// What a player can do: `game/heroes/actions.def` lists it.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/heroes/actions.def"
#undef ACTION

}  // namespace action
