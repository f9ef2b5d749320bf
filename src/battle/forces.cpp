/*
 * Turns content data into the battle's own copies: armies without heroes into groups, and skill
 * cards into cards with the value and chance of their level. Whatever is not set here, such as
 * squad, casts or silenced_by, keeps its default for the battle to fill in.
 */
#include "battle/forces.h"

#include "content/data.h"
#include "content/troops.h"

std::vector<BattleGroup> npc_groups(const Army& army, double bonus_def) {
    std::vector<BattleGroup> groups;
    for (const auto& [troop, count] : army) {
        // Entries with fewer than one soldier make no group, so an empty army gives an empty list.
        if (count < 1) continue;
        const TroopTier& soldier = data().troop_tier(troop.type, troop.tier);
        groups.push_back({.key = troop,
                          .count = count,
                          .atk = soldier.atk,
                          .def = soldier.def,
                          .hp = soldier.hp,
                          .bonus_def = bonus_def,
                          .pierce = pierce_of(troop.type)});
    }
    return groups;
}

BattleCard battle_card(const SkillCard& card, int level) {
    return {.id = card.id,
            .name = card.name,
            .level = level,
            .family = card.fam,
            .type = card.type,
            .kind = card.effect.kind,
            .value = card.effect.value().at(level),
            .mult = card.effect.mult,
            .atk = card.effect.atk,
            .seconds = card.effect.dur,
            .chance = card.chance.at(level),
            .every = card.every,
            .below = card.below,
            .on = card.on,
            .target = card.target};
}
