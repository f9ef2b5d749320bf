/*
 * Turns the numbers of one second into log events and a frame. Kills and crits are worked out from
 * what the victim's side lost and received, so they need the losses of that second to be taken
 * first. The crit summary is left in the side's record of the second, from where the frame copies
 * it, so the frame comes last.
 */
#include "battle/trace.h"

#include "battle/troops.h"

namespace battle {

namespace {

int rounded(double v) { return math::to_int(math::round(v)); }

/// The unit of the group that lost most in this second.
std::optional<int> unit_hurt_most(const BattleSide& side) {
    // Starting from zero leaves out groups without losses; on a tie the earlier group stays.
    double most = 0;
    std::optional<int> unit;
    for (std::size_t i = 0; i < side.groups.size(); ++i) {
        if (side.groups[i].unit < 0 || side.now.lost_by_group[i] <= most) continue;
        most = side.now.lost_by_group[i];
        unit = side.groups[i].unit;
    }
    return unit;
}

BattleExtras extras_of(const SideSecond& now) {
    BattleExtras extras{.crit = rounded(now.crits),
                        .burnt = rounded(now.burnt),
                        .absorbed = rounded(now.absorbed),
                        .reflected = rounded(now.reflected)};
    // Group, kills and victim are passed on only with a crit that still shows after rounding.
    if (extras.crit > 0) {
        extras.crit_group = now.crit_group;
        extras.crit_kills = now.crit_kills;
        extras.crit_victim = now.crit_unit;
    }
    return extras;
}

std::vector<int> counts_of(const BattleSide& side) {
    std::vector<int> counts(side.groups.size());
    for (std::size_t i = 0; i < counts.size(); ++i) counts[i] = rounded(side.groups[i].count);
    return counts;
}

std::vector<int> rage_of(const BattleSide& side) {
    std::vector<int> rage(side.heroes.size());
    for (std::size_t i = 0; i < rage.size(); ++i) rage[i] = math::to_int(side.heroes[i].rage);
    return rage;
}

}  // namespace

// The reference points into the log, a vector, so adding another event may make it invalid. The
// value is stored rounded, and kills are later counted from that.
BattleEvent& add_event(BattleState& st, SideKey side, BattleEventKind kind, std::string who, std::string name,
                       double value, bool heal, std::string text) {
    return st.log.emplace_back(BattleEvent{.second = st.t,
                                           .side = side,
                                           .kind = kind,
                                           .who = std::move(who),
                                           .name = std::move(name),
                                           .value = math::round(value),
                                           .heal = heal,
                                           .text = std::move(text)});
}

// Shares out the losses by points: if 200 points felled 50 troops, an event of 80 points killed
// 20. The part is held at 1, so no event claims more than the side lost.
int kills_of(const BattleSide& victim, double points) {
    if (victim.now.points <= 0 || points <= 0) return 0;
    return rounded(victim.now.lost * std::min(1.0, points / victim.now.points));
}

void count_kills(BattleState& st) {
    // Events are appended in order of time, so walking back from the newest can stop at the first
    // one of an earlier second.
    for (auto event = st.log.rbegin(); event != st.log.rend() && event->second == st.t; ++event)
        if (row_of(event->kind).counts_killed && !event->heal)
            event->killed = kills_of(st.side(other(event->side)), event->value);
}

void sum_up_crits(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    const BattleSide& foe = st.side(other(key));
    double added = 0, most = 0;
    std::optional<int> group;
    for (std::size_t i = 0; i < side.now.crit.size(); ++i) {
        // Crits were noted before the loss cap, so they shrink with the blows: 300 points at a k
        // of 0.5 add 150.
        const double part = side.now.crit[i] * foe.now.k;
        added += part;
        if (part <= most) continue;
        most = part;
        group = static_cast<int>(i);
    }
    if (added < 0.5) return;
    // Counts seconds with a crit, however many groups had one.
    side.crits += 1;
    side.crit_dmg += added;
    side.now.crits = added;
    side.now.crit_group = group;
    side.now.crit_kills = kills_of(foe, added);
    if (side.now.crit_kills > 0) side.now.crit_unit = unit_hurt_most(foe);
}

void add_frame(BattleState& st) {
    const BattleSide& a = st.side(SideKey::a);
    const BattleSide& b = st.side(SideKey::b);
    st.frames.push_back({.second = st.t,
                         .troops_a = count(a),
                         .troops_b = count(b),
                         .groups_a = counts_of(a),
                         .groups_b = counts_of(b),
                         .rage_a = rage_of(a),
                         .rage_b = rage_of(b),
                         .extras_a = extras_of(a.now),
                         .extras_b = extras_of(b.now)});
}

}  // namespace battle
