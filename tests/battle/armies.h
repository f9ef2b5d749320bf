#pragma once

#include "battle/battle_sim.h"

// Small armies whose fights can be reasoned out.
namespace armies {

/// Soldiers with 10 attack, 100 health and no defence: each deals half a point a second at full strength.
inline BattleGroup soldiers(TroopType type, double n, int squad = 0) {
    return {.key = Troop{type, 1}, .n = n, .atk = 10, .def = 0, .hp = 100, .squad = squad};
}

inline BattleForce infantry(double n) { return {.groups = {soldiers(TroopType::infantry, n)}}; }

inline BattleHero hero(SkillEffect effect, double rage = 0, int squad = -1) {
    return {
        .id = "hero", .name = "Герой", .squad = squad, .rage = rage, .skill = {"Умение", std::move(effect)}};
}

inline void run(BattleState& st, int seconds) {
    for (int i = 0; i < seconds; ++i) BattleSim::step(st);
}

inline const BattleEvent* event_named(const std::vector<BattleEvent>& log, std::string_view name) {
    for (const BattleEvent& event : log)
        if (event.name == name) return &event;
    return nullptr;
}

}  // namespace armies
