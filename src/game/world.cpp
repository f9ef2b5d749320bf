#include "game/world.h"

#include "game/march/others.h"
#include "game/state.h"

std::optional<FieldMarch> World::field_obj(const GameState&, const MarchTarget&) const {
    return std::nullopt;
}

void World::alert(GameState& state, const std::string& text) { state.toast(text); }
