/*
 * Condenses a battle's final state into what reports need: rounded sums for each side, a thinned
 * timeline, the key moment and short notes on the units. BattleSim::result first derives all these
 * from the state and then moves the groups, log and frames out of it. Also here are the text form
 * of a pair of troop types and the copying of a frame's extras, which replays use.
 */
#include "battle/result.h"

#include "battle/battle_sim.h"
#include "battle/troops.h"

std::optional<TroopPair> TroopPair::parse(std::string_view text) {
    // "infantry>cavalry" splits at index 8. A missing sign or an unknown name gives nothing, and a
    // second sign would count as part of the target's name.
    const std::size_t sign = text.find('>');
    if (sign == text.npos) return std::nullopt;
    const auto attacker = kind_named<TroopType>(text.substr(0, sign));
    const auto target = kind_named<TroopType>(text.substr(sign + 1));
    if (!attacker || !target) return std::nullopt;
    return TroopPair{*attacker, *target};
}

std::string TroopPair::text() const {
    std::string text(name_of(attacker));
    text += '>';
    text += name_of(target);
    return text;
}

namespace {

SkillStats skill_stats(const BattleHero& hero) {
    SkillStats stats{.hero = hero.name,
                     .skill = hero.skill.name,
                     .casts = hero.casts,
                     .damage = math::round(hero.damage),
                     .heal = math::round(hero.heal),
                     .hits = hero.hits,
                     .best = hero.best};
    for (const BattleCard& card : hero.cards)
        stats.cards.push_back({.id = card.id,
                               .casts = card.casts,
                               .damage = math::round(card.damage),
                               .heal = math::round(card.heal),
                               .silenced_by = card.silenced_by});
    return stats;
}

std::vector<CounterStats> counter_stats(const PerTroopPair& counters) {
    std::vector<CounterStats> stats;
    for (const TroopType attacker : TROOP_TYPES)
        for (const TroopType target : TROOP_TYPES)
            if (const double bonus = counters[place_of(attacker)][place_of(target)]; bonus > 0)
                stats.push_back({{attacker, target}, math::round(bonus)});
    // Compared after rounding: 120.4 and 119.8 tie at 120, and the stable sort leaves them in the
    // order of the types.
    std::stable_sort(stats.begin(), stats.end(),
                     [](const CounterStats& a, const CounterStats& b) { return a.bonus > b.bonus; });
    return stats;
}

SideStats side_stats(const BattleSide& side) {
    SideStats stats{.dealt = math::round(side.dealt),
                    .taken = math::round(side.taken),
                    .healed = math::round(side.healed),
                    .counters = counter_stats(side.counters),
                    .joined = side.joined,
                    .crits = side.crits,
                    .crit_dmg = math::round(side.crit_dmg),
                    .dot_dmg = math::round(side.dot_dmg),
                    .absorbed = math::round(side.absorbed),
                    .reflected = math::round(side.reflected)};
    // Both lists grow together, so a hero and his skill share an index; artifacts may only follow
    // after this loop.
    for (const BattleHero& hero : side.heroes) {
        stats.heroes.push_back({hero.id, hero.name, hero.level, hero.second, hero.squad});
        stats.skills.push_back(skill_stats(hero));
    }
    // An artifact that has not fired gets no row, unlike a hero who has not cast.
    for (const BattleArtifact& art : side.arts)
        if (art.fired > 0)
            stats.skills.push_back({.hero = "Артефакт",
                                    .skill = art.name,
                                    .casts = art.fired,
                                    .damage = math::round(art.damage),
                                    .heal = math::round(art.heal)});
    return stats;
}

std::vector<std::array<double, 2>> timeline_of(const std::vector<BattleFrame>& frames) {
    std::vector<std::array<double, 2>> timeline;
    // Of 13 frames those at 0, 5, 10 and 12 are kept; of 11 the last is itself a fifth one and is
    // kept once.
    for (std::size_t i = 0; i < frames.size(); ++i)
        if (i % 5 == 0 || i + 1 == frames.size())
            timeline.push_back({frames[i].troops_a, frames[i].troops_b});
    return timeline;
}

}  // namespace

BattleResult BattleSim::result(BattleState st) {
    BattleResult result{.seconds = st.t,
                        .att_win = st.winner == SideKey::a,
                        .why = st.why,
                        .timeline = timeline_of(st.frames),
                        .stats = std::array{side_stats(st.sides[0]), side_stats(st.sides[1])},
                        .key_moment = key_moment(st),
                        .units = units_brief(st)};
    // Moved only now, because the timeline and the key moment above still read the frames and the
    // log. The state came by value, so only this copy is emptied.
    result.att = std::move(st.side(SideKey::a).groups);
    result.def = std::move(st.side(SideKey::b).groups);
    result.log = std::move(st.log);
    result.frames = std::move(st.frames);
    return result;
}

BattleResult BattleSim::unopposed(BattleForce att) {
    // Nobody was lost, so the start equals the present count. The statistics stay unset, which
    // marks a battle without an enemy.
    for (BattleGroup& group : att.groups) group.initial = group.count;
    return {.att = std::move(att.groups), .att_win = true};
}

std::vector<BriefUnit> BattleSim::units_brief(const BattleState& st) {
    const auto hero_in = [&](int unit) {
        for (const BattleSide& side : st.sides)
            for (const BattleHero& hero : side.heroes)
                if (hero.unit == unit && !hero.second) return hero.name;
        return std::string();
    };
    std::vector<BriefUnit> units;
    // The list's size before each push is the index of the unit being added, which hero_in
    // compares with hero.unit. A unit with neither a name nor a first hero gets an empty name.
    for (const BattleUnit& unit : st.units)
        units.push_back(
            {unit.name.empty() ? hero_in(static_cast<int>(units.size())) : unit.name, unit.side, unit.pos});
    return units;
}

BattleFrame& BattleSim::copy_x(BattleFrame& dst, const BattleFrame& src, bool swap) {
    // With swap, dst and src must be different frames, or the first line would overwrite what the
    // second reads.
    dst.extras_a = swap ? src.extras_b : src.extras_a;
    dst.extras_b = swap ? src.extras_a : src.extras_b;
    return dst;
}
