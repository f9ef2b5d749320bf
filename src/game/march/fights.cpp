#include "game/march/fights.h"

#include "game/march/marches.h"

void rules::begin_fight(GameState& state, Id march, Id /*object*/, std::int64_t t, AfterFight /*after*/) {
    if (March* const own = march_by_id(state, march)) start_return(state, *own, t);
}

bool rules::is_fighting(const GameState& /*state*/, Id /*object*/) { return false; }

bool rules::retreat_from_fight(GameState& /*state*/, Id /*march*/) { return false; }

void rules::offer_fight(const GameState& /*state*/, std::size_t /*place*/, NextEvent& /*next*/) {}
