#pragma once

#include <optional>
#include <string_view>

#include "base/call.h"

struct GameState;

/// Runs what a player's client has called. Nothing when there is no such action, or the arguments make no
/// sense.
std::optional<ActionResult> dispatch(GameState& state, std::string_view method, std::string_view arguments);
