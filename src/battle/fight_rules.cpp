/*
 * Gathers the numbers a battle fights by from the content tables and spreads the counters listed
 * for each attacker into a grid by attacker and target, where unlisted pairs keep their default.
 */
#include "battle/state.h"
#include "content/data.h"
#include "content/game.h"
#include "content/troops.h"

FightRules fight_rules() {
    const GameTable& game = data().game;
    FightRules rules{.crit_chance = game.battle.crit_chance,
                     .crit_mult = game.battle.crit_mult,
                     .caps = game.heroes.caps,
                     .falloff_floor = game.skills.falloff_floor};
    for (const TroopType attacker : TROOP_TYPES)
        for (const auto& [target, k] : data().troops.counter[attacker])
            rules.counter[place_of(attacker)][place_of(target)] = k;
    return rules;
}
