#include "game/march/fights.h"

void rules::begin_fight(GameState& /*state*/, Id /*march*/, Id /*object*/, std::int64_t /*t*/,
                        AfterFight /*after*/) {}

bool rules::retreat_from_fight(GameState& /*state*/, Id /*march*/) { return false; }
