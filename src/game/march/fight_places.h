#pragma once

#include "game/march/fight.h"
#include "game/state.h"

// Where a fight stands on the map, and each army in it.

namespace rules {

/// From which side a march reaches a point: the direction from that point to where it came from.
Vec2 approach_dir(const March& march, Vec2 centre);
/// That side, or one beside it where the player's other fights at the second `t` leave room.
Vec2 spread_dir(const GameState& state, Vec2 dir, Vec2 centre, double ring, Id march, std::int64_t t);

/// The place of a march in a fight.
Vec2 fight_slot(const Fight& fight, Id march);
/// A place around the centre of a fight.
Vec2 on_fight_ring(Vec2 centre, Vec2 dir, double ring);

/// As slots keep it.
Vec2 slot_dir(Vec2 dir);

}  // namespace rules
