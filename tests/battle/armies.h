#pragma once

#include "battle/battle_sim.h"

// Small armies whose fights can be reasoned out, by rules without counters and crits.
namespace armies {

/// Soldiers with 10 attack, 100 health and no defence.
inline BattleGroup soldiers(double n, int squad = 0, TroopType type = TroopType::infantry) {
    return {.key = Troop{type, 1}, .count = n, .atk = 10, .hp = 100, .squad = squad};
}

/// Soldiers who only stand there.
inline BattleGroup idlers(double n, int squad = 0, TroopType type = TroopType::infantry) {
    BattleGroup group = soldiers(n, squad, type);
    group.atk = 0;
    return group;
}

inline BattleHero hero(SkillEffect effect, double rage = 0, int squad = -1) {
    return {
        .id = "hero", .name = "Герой", .squad = squad, .rage = rage, .skill = {"Умение", std::move(effect)}};
}

inline BattleState start(BattleForce att, BattleForce dfn, BattleOptions opts = {.rules = {}}) {
    return BattleSim::start(std::move(att), std::move(dfn), std::move(opts));
}

inline void run(BattleState& st, int seconds) {
    for (int i = 0; i < seconds; ++i) BattleSim::step(st);
}

}  // namespace armies
