/*
 * Draws a complete battle, two forces and their options, from one number, which makes a battle
 * found by number easy to repeat. some_force builds squads of groups, heroes and artifacts with
 * the help of the smaller functions; the constructor then adds rules, perhaps a battlefield and
 * perhaps a boss in place of the defenders. One Random is passed through all of them by reference,
 * so adding, removing or moving a draw changes everything drawn after it.
 */
#pragma once

#include "base/random.h"
#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/world.h"

/// Battles of every sort, drawn from a number: all kinds of skills, cards and artifacts, with and without a
/// battlefield, bosses, garrisons and the arena.
struct RandomBattle {
    BattleForce att, dfn;
    BattleOptions opts{.rules = {}};

    explicit RandomBattle(int number);
};

namespace random_battle {

template <NamedEnum Kind>
Kind any_kind(Random& random, int first = 0) {
    // Both bounds can be drawn, hence the - 1. The cast needs the enumerators to be numbered from
    // 0 without gaps; first leaves out those before it.
    return static_cast<Kind>(random.whole(first, static_cast<int>(names_of<Kind>.size()) - 1));
}

inline std::vector<TroopType> some_types(Random& random) {
    std::vector<TroopType> types;
    // The count is drawn once, when the loop starts. The list may be empty or name a type twice.
    for (int i = random.whole(0, 2); i > 0; --i) types.push_back(any_kind<TroopType>(random));
    return types;
}

inline std::optional<Aim> some_aim(Random& random) {
    // Returning here skips the draws below, so later values also depend on whether there is an
    // aim.
    if (random.chance(0.3)) return std::nullopt;
    Aim aim{.shape = any_kind<AreaShape>(random)};
    aim.r = random.real(1, 4);
    aim.max = random.whole(1, 4);
    aim.who = any_kind<AreaSide>(random);
    aim.falloff = random.real(0, 0.3);
    return aim;
}

inline SkillEffect some_skill(Random& random) {
    SkillEffect effect{.kind = any_kind<SkillKind>(random)};
    effect.k = random.real(0.2, 1.5);
    effect.vs = some_types(random);
    effect.hits = random.whole(1, 5);
    effect.dur = random.whole(1, 6);
    effect.fallback = random.real(0.2, 1);
    // The order of this list is the order of the draws.
    for (double* const share : {&effect.vuln, &effect.atk, &effect.reduce, &effect.reflect, &effect.def,
                                &effect.enemy_atk, &effect.revive})
        *share = random.real(0, 0.3);
    effect.steal = random.real(0, 200);
    effect.grow = random.real(0, 2);
    effect.rage_burn = random.real(0, 100);
    effect.target = some_aim(random);
    return effect;
}

inline BattleCard some_card(Random& random, int number) {
    BattleCard card{.id = CardId("card_" + std::to_string(number)), .name = "Карта"};
    // With only six families, cards in one squad often turn out to be rivals.
    card.family = Id("family_" + std::to_string(random.whole(1, 6)));
    card.type = any_kind<CardType>(random);
    // Passive cards take the first six kinds and the others start at burst, so this relies on the
    // order of CardKind: a kind inserted there can end up on the wrong side.
    card.kind = card.type == CardType::passive
                    ? static_cast<CardKind>(random.whole(0, 5))
                    : any_kind<CardKind>(random, static_cast<int>(CardKind::burst));
    // Rage is counted in points, the other kinds in shares.
    card.value = card.kind == CardKind::rage ? random.real(10, 200) : random.real(0.05, 0.6);
    card.atk = -0.08;
    card.chance = random.real(0.05, 0.5);
    card.every = random.whole(3, 15);
    card.below = random.real(0.3, 0.9);
    card.on = any_kind<CardTrigger>(random);
    card.target = some_aim(random);
    return card;
}

inline BattleArtifact some_artifact(Random& random) {
    // Below, either every or dur gets a length and the other keeps its default. The right side of
    // an assignment is evaluated first, so the length is drawn before the choice.
    ArtifactEffect effect{.kind = any_kind<ArtifactKind>(random)};
    (random.chance(0.5) ? effect.every : effect.dur) = random.whole(5, 20);
    effect.below = random.real(0.3, 0.9);
    effect.k = random.real(0.2, 1);
    effect.vs = some_types(random);
    // One draw serves all three fields.
    effect.revive = effect.reduce = effect.atk = random.real(0, 0.3);
    return {.name = "Артефакт", .effect = std::move(effect)};
}

inline BattleForce some_force(Random& random, int first_squad) {
    BattleForce force;
    const int squads = random.whole(1, 3);
    for (int squad = first_squad; squad < first_squad + squads; ++squad) {
        for (int i = random.whole(1, 4); i > 0; --i) {
            BattleGroup group{.key = Troop{any_kind<TroopType>(random), 1}, .squad = squad};
            // Half the groups stay under 300, so small bodies, which strike above their number,
            // turn up often.
            const double most = random.chance(0.5) ? 300 : 3000;
            group.count = random.real(1, most);
            group.atk = random.real(6, 30);
            group.def = random.real(50, 250);
            group.hp = random.real(14, 35);
            group.bonus_atk = random.real(0, 0.5);
            group.bonus_def = random.real(0, 0.5);
            group.pierce = pierce_of(group.key->type);
            force.groups.push_back(group);
        }
        for (int i = random.whole(0, 2); i > 0; --i) {
            BattleHero hero{
                .id = "hero", .name = "Герой", .squad = squad, .skill = {"Умение", some_skill(random)}};
            hero.power = random.real(1, 2);
            hero.rage = random.real(0, 900);
            hero.second = i == 1;
            // A hero has at most two cards, so the numbers do not repeat within a force: 1 and 2
            // for the first hero, 3 and 4 for the next. This needs the hero to be added to the
            // force only after its cards.
            for (int card = random.whole(0, 2); card > 0; --card)
                hero.cards.push_back(some_card(random, static_cast<int>(force.heroes.size()) * 2 + card));
            force.heroes.push_back(std::move(hero));
        }
        if (random.chance(0.4)) force.arts.push_back(some_artifact(random));
    }
    return force;
}

}  // namespace random_battle

inline RandomBattle::RandomBattle(int number) {
    using namespace random_battle;
    Random random(number);
    att = some_force(random, 0);
    dfn = some_force(random, 0);
    // The seed for the battle's own luck comes from the same number, so the course of the fight
    // repeats too.
    opts.seed = random.bits();
    opts.max_t = random.whole(20, 180);
    opts.rules.counter[0] = {1, 1.3, 0.8, 0.8, 1.3, 1};
    opts.rules.counter[2] = {1.3, 0.8, 1, 0.8, 1.3, 1};
    opts.rules.crit_chance = random.real(0, 0.3);
    opts.rules.crit_mult = 1.5;
    opts.rules.caps.revive = 0.25;
    opts.garrison_b = random.chance(0.3);
    opts.even_skills = random.chance(0.2);
    if (random.chance(0.5)) {
        // The units are fixed, whatever was drawn: a force with a single squad has no squad 1 or
        // 2, although second and outpost name them.
        opts.units = {{.id = "march", .side = SideKey::a, .name = "Отряд", .pos = Vec2{0, 2.7}},
                      {.id = "second", .side = SideKey::a, .pos = Vec2{1.5, 2.2}, .squads = {1}},
                      {.id = "target", .side = SideKey::b, .name = "Цель"},
                      {.id = "outpost", .side = SideKey::b, .pos = Vec2{-1, 0.5}, .squads = {1, 2}}};
    }
    if (random.chance(0.15)) {
        Behemoth behemoth{.id = std::array{"dragon", "golem", "troll"}[random.bits() % 3], .name = "Чудище"};
        behemoth.hp = random.real(1e4, 1e6);
        behemoth.atk = random.real(500, 5000);
        behemoth.def = random.real(20, 80);
        // The boss replaces the defenders drawn above and starts with full health. As this comes
        // last, its draws shift no others.
        std::tie(dfn, opts.boss) = BattleSim::boss_setup(behemoth, behemoth.hp, {});
    }
}
