#pragma once

#include "game/progress/guidance.h"

/// What the guide's arrow points at: where a task is done, or the plaque with the task itself.
struct GuideTarget {
    QuestTarget at;
    bool plaque = false;
    double pinned_until = 0;  ///< in seconds of `frames::now`: the player has asked for this building

    bool empty() const { return !plaque && !at.seen(); }
    bool points_at(BuildingId key) const {
        return at.place == QuestTarget::Place::building && at.building == key;
    }
};

/// Whether the player is still led without asking for it.
bool is_led(const GameState& game);

/// What it points at next. In his first weeks a player is led by itself, later only where he has asked to be.
/// A new step on the way to a building has a text in `at.toast`.
GuideTarget next_guide_target(const GameState& game, const GuideTarget& now, double seconds);

/// Whether builders, recruits, an army or scouts are at it already.
bool is_under_way(const GameState& game, const QuestTarget& target);

/// Whether it points at where this task is done.
bool guides_to(const GameState& game, const GuideTarget& target, const QuestTask& task);
