#include "game/march/marches.h"

March* rules::march_by_id(GameState& state, Id id) {
    const auto found = std::ranges::find(state.marches, id, &March::id);
    return found == state.marches.end() ? nullptr : &*found;
}

const March* rules::march_by_id(const GameState& state, Id id) {
    return march_by_id(const_cast<GameState&>(state), id);
}
