/*
 * Gathers what an army brings into a battle and sums up a player's strength. leader_bonuses joins
 * a hero's own bonuses with those of his level and artifact; player_groups adds race, research and
 * walls and puts the sum on each group of soldiers. add_squad builds on that for a march and then
 * lets hero_opts enter both heroes. power and army_power stand apart and use no battle bonuses.
 */
#include "game/heroes/forces.h"

#include "content/game.h"
#include "content/heroes.h"
#include "content/research.h"
#include "content/troops.h"
#include "game/city/buildings.h"
#include "game/city/research.h"
#include "game/city/resources.h"
#include "game/heroes/artifacts.h"
#include "game/heroes/heroes.h"
#include "game/heroes/skill_cards.h"
#include "game/heroes/talents.h"
#include "game/march/squads.h"

namespace {

/// What a hero adds to his soldiers, his artifact included.
HeroBonuses leader_bonuses(const GameState& state, HeroId id) {
    // A hero who is not owned keeps what hero_bonuses gives; level and artifact need a record.
    HeroBonuses bonuses = rules::hero_bonuses(state, id);
    const auto hero = rules::own_hero(state, id);
    if (!hero) return bonuses;
    const double by_level = data().game.hero_profile_bonus_per_level * hero->level;
    // The level helps only soldiers of the hero's own troop type, in attack and defence alike.
    bonuses[atk_bonus(hero->row.type())] += by_level;
    bonuses[def_bonus(hero->row.type())] += by_level;
    if (const Artifact* const worn = data().artifact(hero->record.artifact))
        bonuses[worn->stat.effect] +=
            worn->stat.share * rules::artifact_power(rules::artifact_level(state, worn->id));
    return bonuses;
}

// The wall's hp bonus scales the part that comes from its level, not the race's city defence. With
// 0.01 per level, level 10 and a wall bonus of 0.2, that part is 0.12.
double wall_defence(const GameState& state) {
    return rules::race_bonus(state, Bonus::city_def) + data().game.wall_def_per_level *
                                                           rules::building_level(state, rules::WALL) *
                                                           (1 + rules::race_bonus(state, Bonus::wall_hp));
}

// Grows with the square of the level: 40 at level 1, 100 at level 2, 520 at level 5. The check
// keeps an unbuilt place from counting 20.
double building_power(int level) { return level > 0 ? 20.0 * level * level + 20 : 0; }

}  // namespace

std::vector<BattleGroup> rules::player_groups(const GameState& state, const Army& army, HeroId hero,
                                              bool in_city) {
    const HeroBonuses own = leader_bonuses(state, hero);
    const auto of_all = [&](Bonus bonus) {
        return race_bonus(state, bonus) + research_bonus(state, bonus) + own[bonus];
    };
    // City bonuses come from the leading hero, and walls join the defence alone; both are left out
    // in the field.
    const double atk = of_all(Bonus::all_atk) + (in_city ? own[Bonus::city_atk] : 0);
    const double def = of_all(Bonus::all_def) + (in_city ? own[Bonus::city_def] + wall_defence(state) : 0);
    // The common defence goes in here, so the loop adds only the hero's share for the troop type.
    std::vector<BattleGroup> groups = npc_groups(army, def);
    for (BattleGroup& group : groups) {
        const TroopType type = group.key->type;
        group.bonus_atk = atk + race_bonus(state, atk_bonus(type)) + own[atk_bonus(type)];
        group.bonus_def += own[def_bonus(type)];
        // Shares are summed before they multiply: 0.1, 0.2 and 0.05 make 1.35 times the hp, not a
        // product of three factors.
        group.hp *= 1 + race_bonus(state, hp_bonus(type)) + own[hp_bonus(type)] + own[Bonus::all_hp];
    }
    return groups;
}

void rules::hero_opts(const GameState& state, HeroId id, BattleForce& force, bool second, int squad,
                      Id march) {
    // A hero who is not owned adds nothing, which is how add_squad gets by with an empty place.
    const auto hero = own_hero(state, id);
    if (!hero) return;
    const ActiveSkill& skill = hero->row.active_skill;
    force.heroes.push_back(
        {.id = id,
         .name = hero->row.name,
         .level = hero->level,
         .squad = squad,
         .march = march,
         .power = skill_power(state, id),
         .rage = std::min(talent(state, id, Bonus::rage_start), data().game.heroes.caps.rage_start),
         .second = second,
         .skill = {skill.name, skill.effect},
         .cards = battle_cards(state, id, second)});
    const Artifact* const worn = second ? nullptr : data().artifact(hero->record.artifact);
    if (worn)
        force.arts.push_back({.name = worn->name,
                              .squad = squad,
                              .power = artifact_power(artifact_level(state, worn->id)),
                              .effect = worn->active.fx});
}

void rules::add_squad(const GameState& state, BattleForce& force, const Army& troops, HeroId hero,
                      HeroId hero2, int squad, Id march) {
    // Only the first hero's bonuses reach the soldiers. The second one brings his skill and cards
    // through hero_opts.
    for (BattleGroup& group : player_groups(state, troops, hero, false)) {
        group.squad = squad;
        group.march = march;
        force.groups.push_back(group);
    }
    hero_opts(state, hero, force, false, squad, march);
    hero_opts(state, hero2, force, true, squad, march);
}

double rules::army_power(const Army& army) {
    double power = 0;
    for (const auto& [troop, count] : army) power += count * data().troops.tiers.at(troop.tier).power;
    return power;
}

int rules::power(const GameState& state) {
    // The wounded count as much as the healthy. Troops on a march are added from the marches.
    double power = army_power(state.troops) + army_power(state.wounded);
    for (const March& march : state.marches) power += army_power(own_troops(state, march));
    for (const auto& [key, level] : state.buildings) power += building_power(level);
    for (const auto& [id, record] : state.heroes)
        if (const auto hero = own_hero(state, id)) power += 30 * hero->level;
    // Asks artifact_level instead of taking the stored number, so that levels are counted only as
    // far as the tables go.
    for (const auto& [id, level] : state.artifacts) power += 100 * artifact_level(state, id);
    // Research that the tables no longer know is skipped.
    for (const auto& [id, level] : state.research)
        if (data().research_item(id)) power += data().research.power_per_level * level;
    return math::to_int(power);
}
