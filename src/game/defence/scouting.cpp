#include "game/defence/scouting.h"

void rules::scout_ai_city(GameState& /*state*/, Id /*city*/, std::int64_t /*t*/) {}
