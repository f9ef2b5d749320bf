#pragma once

#include "base/action.h"
#include "game/city/buildings.h"
#include "game/city/help.h"
#include "game/city/hospital.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/city/speedups.h"
#include "game/city/troops.h"
#include "game/defence/shield.h"
#include "game/defence/wall.h"
#include "game/heroes/artifacts.h"
#include "game/heroes/heroes.h"
#include "game/heroes/levels.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/skill_hall.h"
#include "game/heroes/summons.h"
#include "game/heroes/talents.h"
#include "game/march/fights.h"
#include "game/march/orders.h"
#include "game/march/presets.h"
#include "game/march/report_head.h"
#include "game/march/sending.h"
#include "game/progress/activity.h"
#include "game/progress/expeditions.h"
#include "game/progress/login.h"
#include "game/progress/quests.h"
#include "game/progress/rookie.h"
#include "game/progress/ruler.h"
#include "game/progress/shop.h"

/// What a player can do; `game/actions.def` lists it. On a kingdom's client a call travels to the server, and
/// is tried here meanwhile.
namespace action {

#define ACTION(name, ...) inline constexpr Action name{#name, __VA_ARGS__};
#include "game/actions.def"
#undef ACTION

}  // namespace action

/// Runs what a player's client has called. Nothing when there is no such action, or the arguments make no
/// sense.
std::optional<ActionResult> dispatch(GameState& state, std::string_view method, std::string_view arguments);
