#pragma once

#include "game/state.h"

struct QuestTask;

// What simulated players send their armies out for.

namespace errands {

/// The tasks that the player sees and has not done yet: those of his chapter, then those of the path's days.
std::vector<const QuestTask*> open_tasks(const GameState& state);

/// The highest hero who is at home; none when no army more can leave.
HeroId free_hero(const GameState& state);
/// Equal shares of all soldiers at home: as many as the hero can lead, but no larger part than `most`.
Army army_for(const GameState& state, HeroId hero, double most = 1);

/// Sends an army where a task wants one, or else to whatever is worth it. Never into a fight that might be
/// lost.
bool send_army(GameState& state);
/// Does the same with an army that has won and stands there. One with many losses goes home.
bool lead_on(GameState& state);
/// Sends scouts to the nearest fog.
bool send_scouts(GameState& state);

}  // namespace errands
