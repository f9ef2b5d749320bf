/*
 * Fights side b as a single boss against the troops of side a. boss_setup turns a behemoth into a
 * force of one group, whose count is its health, and a BattleBoss with the traits of its kind.
 * strike_as_boss spreads a blow over the enemy groups and notes it in now; use_abilities takes the
 * raw sum noted there as the strength of abilities that hit, so the blow has to be reckoned first.
 */
#include "battle/boss.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "battle/trace.h"
#include "battle/troops.h"
#include "content/game.h"
#include "content/world.h"

namespace battle {

namespace {

/// What makes each behemoth a foe of its own.
void give_traits(BattleBoss& boss) {
    using enum TroopType;
    if (boss.sub == "dragon"_id) {
        boss.counter[place_of(infantry)] = boss.counter[place_of(cavalry)] = 0.5;
        boss.abilities = {{.kind = AbilityKind::breath,
                           .every = 15,
                           .name = "Огненное дыхание",
                           .k = 4,
                           .vs = {infantry, cavalry, archer}}};
    } else if (boss.sub == "golem"_id) {
        boss.counter[place_of(archer)] = 0.5;
        boss.abilities = {
            {.kind = AbilityKind::slam, .every = 18, .name = "Удар оземь", .k = 2.5, .stun = 2}};
    } else if (boss.sub == "troll"_id) {
        boss.abilities = {
            {.kind = AbilityKind::heal_self, .every = 20, .name = "Живучесть тролля", .share = 0.03}};
    }
}

void use(BattleState& st, const BossAbility& ability) {
    BattleSide& own = st.side(SideKey::b);
    BattleSide& foe = st.side(SideKey::a);
    const bool heal = ability.kind == AbilityKind::heal_self;
    double value = 0;
    if (heal) {
        value = st.boss->hp_max * ability.share;
        own.groups.front().count += value;
    } else {
        value = hit(foe, own.now.raw * ability.k, -1, {ability.vs});
        // The later end wins, so a short stun cannot cut a longer one: at second 18 a stun of 2
        // lasts until 20, but an end already set at 22 stays.
        if (ability.stun > 0) foe.stun_until = std::max(foe.stun_until, st.t + ability.stun);
    }
    if (!traced(st)) return;
    const std::string& who = st.boss->name;
    const std::string amount = BattleSim::fmt(value);
    add_event(st, SideKey::b, BattleEventKind::boss, who, ability.name, value, heal,
              heal ? text::filled("%s: «%s» — +%s здоровья", who, ability.name, amount)
                   : text::filled("%s: «%s» — урон %s", who, ability.name, amount));
}

}  // namespace

void strike_as_boss(BattleState& st, Random& luck) {
    BattleSide& own = st.side(SideKey::b);
    BattleSide& foe = st.side(SideKey::a);
    const double fortune = 1 + luck.real(-BattleSim::LUCK, BattleSim::LUCK);
    const double power = st.boss->atk * st.boss->mult * (1 + sum(own.buffs, BuffKind::atk)) * fortune;
    const double foes = count(foe);
    const double def_of_side = sum(foe.buffs, BuffKind::def);
    for (std::size_t i = 0; i < foe.groups.size(); ++i) {
        const BattleGroup& group = foe.groups[i];
        if (group.count <= 0) continue;
        // Debuffs can take away at most four fifths of a group's defence.
        const double defence = group.def * std::max(0.2, 1 + group.bonus_def + def_of_side);
        // Each group takes a part of the blow that matches its part of the army, and a defence of
        // 200 halves it: for a power of 1000 and 300 soldiers of 600, 1000 * 0.5 * 200 / 400 =
        // 250.
        const double damage = power * (group.count / foes) * 200 / (200 + defence);
        foe.now.regular[i] += damage;
        own.now.raw += damage;
    }
}

void use_abilities(BattleState& st) {
    if (stunned(st, st.side(SideKey::b))) return;
    for (const BossAbility& ability : st.boss->abilities)
        if (ability.every > 0 && st.t % ability.every == 0) use(st, ability);
}

}  // namespace battle

std::pair<BattleForce, BattleBoss> BattleSim::boss_setup(const Behemoth& behemoth, double hp_left,
                                                         const GameTable& game) {
    // With an hp of 1 the count is plain health. It starts from what is left, while hp_max below
    // stays the full measure for healing.
    BattleForce force{.groups = {{.count = hp_left, .atk = 1, .def = behemoth.def, .hp = 1}}};
    BattleBoss boss{.sub = behemoth.id,
                    .name = behemoth.name,
                    .atk = behemoth.atk,
                    .mult = game.boss_damage_mult,
                    .taken_mult = game.boss_taken_mult,
                    .hp_max = behemoth.hp};
    battle::give_traits(boss);
    return {std::move(force), std::move(boss)};
}
