#include "game/heroes/artifacts.h"

#include "content/heroes.h"

int rules::artifact_level(const GameState& state, ArtifactId id) {
    const Artifact* const row = data().artifact(id);
    const int* const level = row ? state.artifacts.find(id) : nullptr;
    return level ? math::clamp(*level, 1, row->max_level) : 0;
}

double rules::artifact_power(int level) { return 1 + 0.1 * (std::max(1, level) - 1); }

double rules::artifact_upgrade_cost(const GameState& state, ArtifactId id) {
    const int level = artifact_level(state, id);
    if (level < 1 || level >= data().artifacts.at(id).max_level) return -1;
    return data().artifacts.at(id).upgrade_mana.at(static_cast<std::size_t>(level - 1));
}

bool rules::can_upgrade_artifact(const GameState& state, ArtifactId id) {
    const double cost = artifact_upgrade_cost(state, id);
    return cost >= 0 && state.resources.get(Resource::mana) >= cost;
}

bool rules::upgrade_artifact(GameState& state, ArtifactId id) {
    if (!can_upgrade_artifact(state, id)) return false;
    state.resources[Resource::mana] -= artifact_upgrade_cost(state, id);
    state.artifacts[id] = artifact_level(state, id) + 1;
    state.touch();
    return true;
}

bool rules::can_equip_artifact(const GameState& state, HeroId hero, OrNone<ArtifactId> artifact) {
    return state.heroes.contains(hero) && (artifact.empty() || state.artifacts.contains(artifact));
}

bool rules::equip_artifact(GameState& state, HeroId hero, OrNone<ArtifactId> artifact) {
    if (!can_equip_artifact(state, hero, artifact)) return false;
    for (auto& [id, other] : state.heroes)
        if (other.artifact == artifact) other.artifact = {};
    state.heroes[hero].artifact = artifact;
    state.touch();
    return true;
}
