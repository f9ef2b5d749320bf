#pragma once

#include "game/march/fight.h"
#include "game/state.h"

/// A march in a battle in the field that is over.
struct FieldFighter {
    GameState* player = nullptr;
    Id march;
    SideKey side{};
    int squad = 0;
    bool leads = false;  ///< his side
    Vec2 at;             ///< where he has fought,
    Vec2 dir;            ///< seen from the middle
};

/// Gives all marches their survivors, puts the wounded to bed, and tells everybody how the battle went.
/// `host` is the attacker, as others see him.
void settle_field_battle(const Fight& fight, const EnemyInfo& host, std::span<const FieldFighter> fighters,
                         std::int64_t t);
