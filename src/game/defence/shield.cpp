#include "game/defence/shield.h"

void rules::drop_shield(GameState& state) {
    state.shield_until = std::min(state.shield_until, state.now());
    state.touch();
}
