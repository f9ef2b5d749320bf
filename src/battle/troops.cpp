/*
 * Works out how troops strike, are hurt, fall and return. Strikes and skill hits only gather
 * points for each group in the side's record of the second, whose lists must already have a place
 * for each group. Taking losses then turns those points into fallen troops, so it has to follow
 * them. Healing and reflected damage are different: they change the counts at once.
 */
#include "battle/troops.h"

#include "battle/battle_sim.h"

namespace battle {

double count(const BattleSide& side, Pool pool) {
    double count = 0;
    for (const BattleGroup& group : side.groups)
        if (pool.has(group)) count += group.count;
    return count;
}

double first_count(const BattleSide& side, Pool pool) {
    double count = 0;
    for (const BattleGroup& group : side.groups)
        if (pool.has(group)) count += group.initial;
    return count;
}

double sum(const std::vector<Buff>& buffs, BuffKind kind) {
    double sum = 0;
    for (const Buff& buff : buffs)
        if (buff.kind == kind) sum += buff.value;
    return sum;
}

bool stunned(const BattleState& st, const BattleSide& side, int unit) {
    // The last second counts too: with stun_until at 5, second 5 is lost and second 6 is free.
    return st.t <= side.stun_until || (unit >= 0 && st.t <= st.unit(unit).stun_until);
}

namespace {

double sum_of_unit(const BattleState& st, int unit, BuffKind kind) {
    return unit < 0 ? 0 : sum(st.unit(unit).buffs, kind);
}

void raise_defence(const BattleState& st, BattleSide& side) {
    const double of_side = sum(side.buffs, BuffKind::def);
    for (std::size_t i = 0; i < side.groups.size(); ++i) {
        const BattleGroup& group = side.groups[i];
        const double bonus = group.bonus_def + of_side + sum_of_unit(st, group.unit, BuffKind::def);
        // Weakening buffs can't push defence below a fifth: 10 with a bonus of -0.9 gives 2, not
        // 1.
        side.now.defence[i] = group.def * std::max(0.2, 1 + bonus);
    }
}

}  // namespace

void strike(BattleState& st, SideKey key, Random& luck, Random& crits) {
    BattleSide& side = st.side(key);
    BattleSide& foe = st.side(other(key));
    const double foes = count(foe);
    if (foes <= 0) return;
    // The damage below reads the foe's defence of this second, so it must be filled before the
    // loop.
    raise_defence(st, foe);

    const BattleBoss* const boss = is_boss(st, other(key)) ? &*st.boss : nullptr;
    const double mass = boss ? boss->taken_mult : BattleSim::mass_k(count(side));
    const double atk_of_side = sum(side.buffs, BuffKind::atk);

    for (std::size_t i = 0; i < side.groups.size(); ++i) {
        const BattleGroup& group = side.groups[i];
        if (group.count < 1) continue;
        // Luck and crit are drawn before the test for stun, so a stunned group uses up its draws
        // and the others keep the same luck.
        const double fortune = 1 + luck.real(-BattleSim::LUCK, BattleSim::LUCK);
        const bool crit = st.rules.crit_chance > 0 && crits.chance(st.rules.crit_chance);
        if (stunned(st, side, group.unit)) continue;

        const double buffs = atk_of_side + sum_of_unit(st, group.unit, BuffKind::atk);
        // The cap holds only for buffs, not for the group's own bonus: 0.3 with buffs of 0.8 and a
        // cap of 0.5 makes 0.8.
        const double bonus = group.bonus_atk + std::min(buffs, st.rules.caps.atk_buff);
        const double strength = fortune * (boss || group.unit < 0 ? mass : st.unit(group.unit).mass);
        const std::size_t type = place_of(group.key->type);

        for (std::size_t j = 0; j < foe.groups.size(); ++j) {
            const BattleGroup& target = foe.groups[j];
            if (target.count <= 0) continue;
            // A group divides its troops among the foes by their numbers: a target with 250 of
            // 1000 foes faces a quarter of them. A boss faces them all.
            const double share = boss ? 1 : target.count / foes;
            const double counter =
                boss ? boss->counter[type] : st.rules.counter[type][place_of(target.key->type)];
            double damage = strength * BattleSim::round_damage(group.count * share, group.atk, counter, bonus,
                                                               foe.now.defence[j], group.pierce);
            // Taken before the crit, since skills are measured by plain blows. With a crit_mult of
            // 1.5, 100 points add 100 here, 50 to the crit and 150 to what the target receives.
            side.now.raw += damage;
            if (crit) {
                side.now.crit[i] += damage * (st.rules.crit_mult - 1);
                damage *= st.rules.crit_mult;
            }
            foe.now.regular[j] += damage;
            // Only the gain over an even match is noted: 125 points at a counter of 1.25 include
            // 25.
            if (!boss && counter > 1.01)
                side.counters[type][place_of(target.key->type)] += damage * (1 - 1 / counter);
        }
    }
}

// Leaves out luck, crits, counters and buffs, and strikes at the mean defence weighted by troops:
// 100 with 10 and 300 with 20 make 17.5.
double nominal_blow(const BattleState& st, SideKey key, int squad, int unit) {
    double foes = 0, defence = 0;
    for (const BattleGroup& target : st.side(other(key)).groups) {
        if (!Pool{.unit = unit}.has(target)) continue;
        foes += target.count;
        defence += target.def * target.count;
    }
    // The lower bound of 1 avoids dividing by zero when no target stands.
    defence /= std::max(1.0, foes);

    double blow = 0, troops = 0;
    for (const BattleGroup& group : st.side(key).groups) {
        if (!Pool{.squad = squad}.has(group)) continue;
        troops += group.count;
        blow += BattleSim::round_damage(group.count, group.atk, 1, group.bonus_atk, defence, group.pierce);
    }
    return is_boss(st, other(key)) ? blow : blow * BattleSim::mass_k(troops);
}

// The raw sum comes from strike; if the side has not struck in this second, the nominal blow
// decides.
double skill_blow(const BattleState& st, SideKey key, int squad, int unit) {
    return std::max(st.side(key).now.raw, nominal_blow(st, key, squad, unit));
}

double hit(BattleSide& side, double points, int unit, Preference preference) {
    const Pool pool{.unit = unit};
    double all = 0, preferred = 0;
    for (const BattleGroup& group : side.groups) {
        if (!pool.has(group)) continue;
        all += group.count;
        if (preference.has(group)) preferred += group.count;
    }
    if (all <= 0 || points <= 0) return 0;

    double landed = 0;
    for (std::size_t i = 0; i < side.groups.size(); ++i) {
        const BattleGroup& group = side.groups[i];
        if (!pool.has(group) || (preferred > 0 && !preference.has(group))) continue;
        // The multiplier counts only when preferred troops stand: 100 points at 1.5 over groups of
        // 40 and 60 land as 60 and 90.
        const double share =
            preferred > 0 ? points * preference.mult * group.count / preferred : points * group.count / all;
        side.now.skill[i] += share;
        landed += share;
    }
    return landed;
}

double restore(const BattleState& st, BattleSide& side, double share, Pool pool) {
    double lost = 0;
    for (const BattleGroup& group : side.groups)
        if (pool.has(group)) lost += std::max(0.0, group.initial - group.count);
    // The revive cap spans the whole battle, whichever pool is healed: with a cap of 0.3, 1000
    // troops and 250 healed, 50 may still return.
    const double room = std::max(0.0, st.rules.caps.revive * side.initial - side.healed);
    const double back = std::min({lost, share * first_count(side, pool), room});
    // Also keeps the division by lost below from meeting zero. Each group regains the same part of
    // its losses, so none exceeds its first count.
    if (back <= 0) return 0;

    for (BattleGroup& group : side.groups)
        if (pool.has(group)) group.count += std::max(0.0, group.initial - group.count) * (back / lost);
    side.healed += back;
    return back;
}

namespace {

/// The part of the plain blows that lands, so that no side falls within a few seconds.
double loss_cap(const BattleSide& side) {
    // Measured before shields and without skills: if blows would fell 250 and the cap is 100, 0.4
    // of them lands.
    double felled = 0;
    for (std::size_t i = 0; i < side.groups.size(); ++i) felled += side.now.regular[i] / side.groups[i].hp;
    const double cap = BattleSim::LOSS_CAP * side.initial;
    return felled > cap ? cap / felled : 1;
}

/// Sends points back over those who struck.
void throw_back(BattleSide& side, BattleSide& foe, double points) {
    // Counted once before the loop, so that falling groups don't change the shares of the rest.
    const double foes = count(foe);
    if (foes <= 0) return;
    for (BattleGroup& group : foe.groups)
        group.count = std::max(0.0, group.count - points * group.count / foes / group.hp);
    foe.taken += points;
    side.dealt += points;
    side.reflected += points;
    side.now.reflected += points;
}

}  // namespace

void take_losses(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    BattleSide& foe = st.side(other(key));
    SideSecond& now = side.now;
    // Kept in the record, because the crits of the striking side are scaled by it later.
    now.k = is_boss(st, key) ? 1 : loss_cap(side);

    const double reduce_of_side = sum(side.buffs, BuffKind::reduce) + sum(side.buffs, BuffKind::enemy_atk);
    const double vuln_of_side = sum(side.buffs, BuffKind::vuln);
    const double reflect_of_side = sum(side.buffs, BuffKind::reflect);
    double taken = 0;
    for (std::size_t i = 0; i < side.groups.size(); ++i) {
        BattleGroup& group = side.groups[i];
        const double points = now.regular[i] * now.k + now.skill[i];
        if (points <= 0) continue;
        // Points count before shields here, the same measure by which kills are shared out among
        // events.
        now.points += points;

        const double shield = reduce_of_side + sum_of_unit(st, group.unit, BuffKind::reduce) +
                              sum_of_unit(st, group.unit, BuffKind::enemy_atk);
        // Vulnerability is subtracted after the cap, so it bites even through a full shield: 0.9
        // capped at 0.6, less 0.2, leaves 0.4. A negative result raises the damage.
        const double reduce = std::min(st.rules.caps.dmg_reduce, shield) -
                              (vuln_of_side + sum_of_unit(st, group.unit, BuffKind::vuln));
        // A group can't lose more than it has, and the damage totals count only health that really
        // fell.
        const double lost = std::min(group.count, points * (1 - reduce) / group.hp);
        group.count -= lost;
        now.lost_by_group[i] = lost;
        now.lost += lost;
        taken += lost * group.hp;

        if (reduce <= 0) continue;
        side.absorbed += points * reduce;
        now.absorbed += points * reduce;
        const double reflect = reflect_of_side + sum_of_unit(st, group.unit, BuffKind::reflect);
        // Only absorbed damage is thrown back: 1000 points at a reduce of 0.4 and a reflect of 0.5
        // return 200. The foe's counts drop at once, so the order in which the sides take losses
        // matters.
        if (reflect > 0) throw_back(side, foe, points * reduce * reflect);
    }
    side.taken += taken;
    foe.dealt += taken;
}

}  // namespace battle
