#pragma once

#include "game/state.h"

// Ways to be done sooner.

namespace rules {

/// The work that a speedup shortens, or null. `ref` is the building that is built or that trains; healing and
/// research need none.
QueueEntry* queue_ref(GameState& state, QueueKind kind, BuildingId ref);
const QueueEntry* queue_ref(const GameState& state, QueueKind kind, BuildingId ref);

/// Lets work end so much earlier, but not before now: what is more is lost.
void end_sooner(QueueEntry& entry, std::int64_t seconds, std::int64_t now);

/// Minutes of all speedups that the player has.
int speedup_minutes(const GameState& state);

/// Uses one speedup. What it has more than the work still needs is lost.
bool use_speedup(GameState& state, QueueKind kind, OrNone<BuildingId> ref, Speedup size);

/// Whether an upgrade has so little left that it can be finished for free.
bool can_finish_free(const GameState& state, BuildingId key);
bool free_finish(GameState& state, BuildingId key);

}  // namespace rules
