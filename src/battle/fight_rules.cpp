#include "battle/state.h"
#include "content/game.h"
#include "content/troops.h"

FightRules fight_rules(const GameTable& game, const TroopTable& troops) {
    FightRules rules{.crit_chance = game.battle.crit_chance,
                     .crit_mult = game.battle.crit_mult,
                     .caps = game.heroes.caps,
                     .falloff_floor = game.skills.falloff_floor};
    for (const TroopType attacker : TROOP_TYPES)
        for (const auto& [target, k] : troops.counter[attacker])
            rules.counter[place_of(attacker)][place_of(target)] = k;
    return rules;
}
