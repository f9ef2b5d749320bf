#pragma once

#include "game/heroes/summons.h"

namespace staging {

/// The offline player's next chests will hold something that `wanted` answers true to.
template <class Test>
void give_luck(GameState& game, Chest chest, int count, Test wanted) {
    const SummonState before = game.daily.summon;
    std::vector<SummonRow> rows;
    do {
        ++game.created_at;
        rows.clear();
        const std::string salt = rules::summon_salt(game);
        for (int i = 0; i < count; ++i) rows.push_back(rules::draw_chest(game, salt, chest));
        game.daily.summon = before;
    } while (!wanted(rows));
}

}  // namespace staging
