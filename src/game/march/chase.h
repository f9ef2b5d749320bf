#pragma once

#include "game/march/others.h"
#include "game/state.h"

// Marches follow a target that moves: a band of goblins, or another player's march.

namespace rules {

/// Turns marches after their targets, each every few seconds, and ends chases whose target has gone.
void chase(GameState& state, std::int64_t t);
/// When it has to be done again.
std::int64_t next_chase(const GameState& state, std::int64_t t);

/// A march has come to where its target was, and that has moved on: leads it after it, or stops it before a
/// gate.
void chase_on(GameState& state, Id march, const FieldMarch& prey, std::int64_t t);

/// Ends a chase whose target has vanished, and tells the player why.
void chase_lost(GameState& state, Id march, std::int64_t t);
/// Ends one whose target went through a gate that is shut to the player.
void chase_gate(GameState& state, Id march, Id gate, std::int64_t t);

}  // namespace rules
