/*
 * Runs a battle as a loop over seconds on one `BattleState`. `start` brings in both sides, `step`
 * plays one second, and `end` records the outcome, after which `step` does nothing. Within a
 * second, blows are first gathered in each side's `now` and only then taken as losses, so the
 * order of the sides gives neither the first kill. Newcomers pass through the same `enter` as the
 * initial forces. Random draws are seeded from the battle's seed and the second, which makes a
 * battle repeatable.
 */
#include "battle/battle_sim.h"

#include "base/format.h"
#include "battle/artifacts.h"
#include "battle/boss.h"
#include "battle/cards.h"
#include "battle/skills.h"
#include "battle/trace.h"
#include "battle/troops.h"
#include "battle/units.h"

namespace {

constexpr double RAGE_COMP = 20;         ///< more rage each second for the weaker side
constexpr double WEAKER_BELOW = 0.95;    ///< share of the other side's power
constexpr double MARGIN_IN_TIME = 0.02;  ///< by which an attacker must lead when the time runs out

/// Adds newcomers to a side. Answers how many soldiers came.
double enter(BattleState& st, SideKey key, BattleForce force) {
    // Newcomers are appended, so indices of those already there stay good, and the old sizes tell
    // `set_up_cards` where the new ones begin.
    BattleSide& side = st.side(key);
    const std::size_t first_group = side.groups.size(), first_hero = side.heroes.size();
    double troops = 0;
    for (BattleGroup& group : force.groups) {
        assert(group.key || battle::is_boss(st, key));
        // Shares are measured from the strength on arrival: a group that comes with 700 soldiers
        // starts as 700 of 700.
        group.initial = group.count;
        group.unit = -1;
        troops += group.count;
        side.groups.push_back(group);
    }
    // Grows with each reinforcement: 600 left of 1000, joined by 400, make a share of 1000 / 1400,
    // about 0.71.
    side.initial += troops;
    for (BattleHero& hero : force.heroes) {
        hero.rage = battle::rage_add(st, hero.rage, hero.skill.effect.rage_start);
        hero.unit = -1;
        side.heroes.push_back(std::move(hero));
    }
    std::move(force.arts.begin(), force.arts.end(), std::back_inserter(side.arts));
    if (!st.units.empty()) battle::assign_units(st, key);
    battle::set_up_cards(st, key, first_hero, first_group);
    return troops;
}

double power_of(const BattleSide& side) {
    double power = 0;
    for (const BattleGroup& group : side.groups) power += group.count * group.atk * group.hp;
    return power;
}

// Called once, from `start`, so later reinforcements do not change who gets the extra rage. With
// powers 940 and 1000 the first side gets it, as 940 < 950; with 960 neither does.
void help_weaker(BattleState& st) {
    const double a = power_of(st.side(SideKey::a)), b = power_of(st.side(SideKey::b));
    if (a < WEAKER_BELOW * b) st.side(SideKey::a).comp = RAGE_COMP;
    if (b < WEAKER_BELOW * a) st.side(SideKey::b).comp = RAGE_COMP;
}

/// Everybody strikes at once: nobody falls before `take_losses`.
void strike(BattleState& st) {
    // Two generators, so that a draw for a crit does not shift the sequence of luck.
    Random luck(hash_of(st.seed, st.t)), crits(hash_of(st.seed, st.t, 7));
    for (const SideKey key : {SideKey::a, SideKey::b}) {
        if (battle::stunned(st, st.side(key))) continue;
        if (battle::is_boss(st, key))
            battle::strike_as_boss(st, luck);
        else
            battle::strike(st, key, luck, crits);
    }
}

void expire(std::vector<Buff>& buffs, int t) {
    // An effect whose `until` equals the current second has already served in it, since this runs
    // near the end of the step.
    std::erase_if(buffs, [t](const Buff& buff) { return buff.until <= t; });
}

void expire_effects(BattleState& st) {
    for (BattleSide& side : st.sides) {
        expire(side.buffs, st.t);
        std::erase_if(side.pulses, [&](const SkillPulse& pulse) { return pulse.until <= st.t; });
    }
    for (BattleUnit& unit : st.units) expire(unit.buffs, st.t);
}

void end(BattleState& st, SideKey winner, BattleEnd why) {
    st.over = true;
    st.winner = winner;
    st.why = why;
}

bool has_whole_soldier(const BattleSide& side) {
    return std::any_of(side.groups.begin(), side.groups.end(),
                       [](const BattleGroup& group) { return group.count >= 1; });
}

void end_if_decided(BattleState& st) {
    const BattleSide& a = st.side(SideKey::a);
    const BattleSide& b = st.side(SideKey::b);
    const double left_a = battle::count(a), left_b = battle::count(b);
    // The floor of 1 avoids dividing by zero for a side that never had soldiers.
    const double share_a = left_a / std::max(1.0, a.initial), share_b = left_b / std::max(1.0, b.initial);
    // Only whole soldiers strike: two sides of mere fractions would face each other until the time is over.
    const bool nobody_strikes = !has_whole_soldier(a) && !has_whole_soldier(b);
    // Counts are fractional and spread over groups: 0.6 and 0.7 make 1.3 in all, yet no group has
    // a whole soldier.
    const bool a_fell = left_a < 1 || nobody_strikes, b_fell = left_b < 1 || nobody_strikes;
    if (a_fell || b_fell) {
        // If both fell, the larger share left wins, and a tie goes to "a".
        const bool a_wins = !a_fell || (b_fell && share_a >= share_b);
        end(st, a_wins ? SideKey::a : SideKey::b, BattleEnd::rout);
    } else if (st.t >= st.max_t) {
        // At the end of time a doubt favours the defender: 0.53 against 0.50 wins for "a", 0.51
        // does not. A boss that still stands then always wins.
        const bool a_wins = !st.boss && share_a > share_b + MARGIN_IN_TIME;
        end(st, a_wins ? SideKey::a : SideKey::b, BattleEnd::time);
    }
}

std::vector<int> squads_of(const std::vector<BattleGroup>& groups) {
    std::vector<int> squads;
    for (const BattleGroup& group : groups)
        if (std::find(squads.begin(), squads.end(), group.squad) == squads.end())
            squads.push_back(group.squad);
    return squads;
}

}  // namespace

// Sizes the lists to the groups of this second. It must run before anything is gathered, because a
// reinforcement between steps may have added groups.
void SideSecond::begin(std::size_t groups) {
    for (auto* const list : {&regular, &skill, &defence, &crit, &lost_by_group}) list->assign(groups, 0);
    raw = lost = points = crits = burnt = absorbed = reflected = 0;
    k = 1;
    crit_group = crit_unit = std::nullopt;
    crit_kills = 0;
}

BattleState BattleSim::start(BattleForce att, BattleForce dfn, BattleOptions opts) {
    BattleState st{.max_t = opts.max_t,
                   .seed = opts.seed,
                   .rules = opts.rules,
                   .boss = std::move(opts.boss),
                   .garrison_b = opts.garrison_b,
                   .quick = opts.quick,
                   .even = opts.even_skills};
    // Without a cap in the rules the chance ends at 0.5, so 0.7 becomes 0.5.
    st.rules.crit_chance = math::clamp(st.rules.crit_chance, 0, st.rules.caps.crit.value_or(0.5));
    st.rules.crit_mult = math::clamp(st.rules.crit_mult, 1, 3);
    // Units come before the forces, because `enter` assigns groups to units only if there are some
    // already.
    for (BattleUnit& unit : opts.units) battle::add_unit(st, std::move(unit));
    enter(st, SideKey::a, std::move(att));
    enter(st, SideKey::b, std::move(dfn));
    // Needs both sides in place, as it compares their powers.
    help_weaker(st);
    battle::face_enemies(st);
    battle::add_frame(st);
    return st;
}

void BattleSim::step(BattleState& st) {
    using enum SideKey;
    if (st.over) return;
    st.t += 1;
    battle::face_enemies(st);
    for (BattleSide& side : st.sides) side.now.begin(side.groups.size());
    strike(st);

    // Seeded anew each second, so these draws do not depend on how many an earlier second used.
    Random draws(hash_of(st.seed, st.t, 11));
    for (const SideKey side : {a, b}) battle::strike_pulses(st, side);
    // Side "a" casts first. Noting the readiness of "b" beforehand keeps a record that those casts
    // cannot alter.
    if (st.even)
        for (BattleHero& hero : st.side(b).heroes) hero.was_ready = battle::is_ready(st, b, hero);
    for (const SideKey side : {a, b}) battle::cast_skills(st, side, draws);
    for (const SideKey side : {a, b}) battle::fire_cards(st, side, draws);
    if (st.boss) battle::use_abilities(st);

    // From here on what was gathered takes effect. Artifacts must wait until after this, since
    // they reuse `now.skill` and subtract their kills directly.
    for (const SideKey side : {a, b}) battle::take_losses(st, side);
    for (const SideKey side : {a, b}) battle::sum_up_crits(st, side);
    battle::count_kills(st);
    for (const SideKey side : {a, b}) battle::gain_rage(st, side);
    for (const SideKey side : {a, b}) battle::fire_artifacts(st, side);
    expire_effects(st);
    // The frame shows the second after its losses and expiries, and is added before the decision,
    // so the last second has one too.
    if (battle::traced(st)) battle::add_frame(st);
    end_if_decided(st);
}

// Ends in any case: each step advances the clock, and at `max_t` the battle is decided.
BattleResult BattleSim::fight(BattleForce att, BattleForce dfn, BattleOptions opts) {
    BattleState st = start(std::move(att), std::move(dfn), std::move(opts));
    while (!st.over) step(st);
    return result(std::move(st));
}

void BattleSim::reinforce(BattleState& st, SideKey side, BattleForce force, std::string who,
                          std::optional<BattleUnit> unit) {
    // A battle begun without units has no battlefield, and the newcomer's figure is dropped.
    if (!st.units.empty() && unit) {
        unit->side = side;
        // Must be read before `force` is moved into `enter`; the unit in turn must be added before
        // `enter` assigns groups.
        if (unit->squads.empty()) unit->squads = squads_of(force.groups);
        battle::add_unit(st, std::move(*unit));
    }
    const double troops = enter(st, side, std::move(force));
    if (battle::traced(st))
        battle::add_event(st, side, BattleEventKind::join, who, "Подмога", troops, false,
                          text::filled("%s: подмога, +%d бойцов", who, math::to_int(troops)));
    st.side(side).joined.push_back({st.t, std::move(who), troops});
}

void BattleSim::retreat(BattleState& st, SideKey side) {
    // A battle already decided keeps its winner and its reason.
    if (st.over) return;
    end(st, other(side), side == SideKey::a ? BattleEnd::retreat_a : BattleEnd::retreat_b);
    if (battle::traced(st))
        battle::add_event(st, side, BattleEventKind::retreat, "", "Отступление", 0, false, "Отряд отступил");
}

double BattleSim::mass_k(double n) {
    constexpr double REF = 250;   // the size at which the factor is 1
    constexpr double KNEE = 600;  // above it large bodies lose less
    constexpr double EXPONENT = 0.9;
    // Avoids dividing by zero, and a factor that would soar for a fraction of a soldier.
    if (n < 1) return 1;
    if (n <= KNEE) return std::sqrt(REF / n);
    // Meets the root at the knee: both give about 0.645 for 600. For 1000 it gives about 0.61,
    // where the root would give 0.5.
    return std::sqrt(REF * KNEE) * math::pow(n / KNEE, EXPONENT) / n;
}

double BattleSim::round_damage(double n, double atk, double mult, double bonus, double def, double pierce) {
    // Defence has diminishing returns: 200 halves the damage, 600 quarters it. 100 soldiers with
    // `atk` 10, `mult` 1 and no bonus deal 50 to no defence and 25 to 200; `pierce` 0.5 makes that
    // 200 count as 100, for about 33.
    return n * atk * mult * (1 + bonus) * CONTACT * 200 / (200 + def * (1 - pierce));
}
