#pragma once

#include "game/state.h"

// Artifacts: each is worn by one hero at most, and grows with mana.

namespace rules {

/// As far as the tables go; 0 for one that the player does not have.
int artifact_level(const GameState& state, ArtifactId id);
/// How much stronger a level makes an artifact. One that is worn without being owned counts as new.
double artifact_power(int level);

/// Mana for the next level; -1 when there is none.
double artifact_upgrade_cost(const GameState& state, ArtifactId id);
bool can_upgrade_artifact(const GameState& state, ArtifactId id);
bool upgrade_artifact(GameState& state, ArtifactId id);

bool can_equip_artifact(const GameState& state, HeroId hero, OrNone<ArtifactId> artifact);
/// Puts an artifact on a hero, and takes it off whoever wore it. None takes off what he wears.
bool equip_artifact(GameState& state, HeroId hero, OrNone<ArtifactId> artifact);

}  // namespace rules
