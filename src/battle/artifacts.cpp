/*
 * Lets the artifacts of one side act within the current second. `fires` checks the clock and the
 * side's losses, and `fire` applies the effect, adds it to the totals and logs it if the battle is
 * traced. Artifacts act in list order, each on the state the previous one left. `BattleSim::step`
 * calls this after the second's losses are taken and before old effects expire, and both
 * placements matter here.
 */
#include "battle/artifacts.h"

#include "base/format.h"
#include "battle/battle_sim.h"
#include "battle/trace.h"
#include "battle/troops.h"

namespace battle {

namespace {

bool fires(const BattleState& st, const BattleSide& side, const BattleArtifact& art) {
    const ArtifactEffect& effect = art.effect;
    // Seconds count from 1, so `every` = 30 first fires at 30, then at 60.
    if (effect.every > 0 && st.t % effect.every == 0) return true;
    // Fires once at most, and not at all after the timer has fired. With `below` = 0.5 and 1000
    // initial soldiers it waits for fewer than 500; reinforcements raise `initial` and so the
    // threshold.
    return effect.below > 0 && art.fired == 0 && count(side) < effect.below * side.initial;
}

/// Takes the points at once, past shields and loss cap. Answers the troops killed.
double strike_at_once(BattleSide& foe, double points, Preference preference, double& landed) {
    // `skill` serves as scratch space for `hit`. Clearing it loses nothing, because `take_losses`
    // has already dealt with this second's blows.
    std::fill(foe.now.skill.begin(), foe.now.skill.end(), 0);
    landed = hit(foe, points, -1, preference);
    double killed = 0;
    for (std::size_t i = 0; i < foe.groups.size(); ++i) {
        BattleGroup& group = foe.groups[i];
        // 500 points on a group with 20 `hp` kill 25 soldiers, or the whole group if it has fewer.
        // Fractions of soldiers are kept.
        const double lost = std::min(group.count, foe.now.skill[i] / group.hp);
        group.count -= lost;
        killed += lost;
    }
    return killed;
}

void fire(BattleState& st, SideKey key, BattleArtifact& art) {
    BattleSide& side = st.side(key);
    BattleSide& foe = st.side(other(key));
    const ArtifactEffect& effect = art.effect;
    // Blows of this second are over, so a buff set at 10 with `dur` 5 works in seconds 11 to 15
    // and is removed at the end of 15.
    const int until = st.t + effect.dur;
    double dealt = 0, killed = 0, restored = 0;
    art.fired += 1;

    const auto strike = [&](Preference preference) {
        const double blow = nominal_blow(st, key, art.squad);
        killed = strike_at_once(foe, blow * effect.k * art.power, preference, dealt);
    };
    switch (effect.kind) {
        case ArtifactKind::burst:
            strike({effect.vs, effect.vs_mult});
            break;
        case ArtifactKind::stun:
            // A shorter stun never cuts a longer one short.
            foe.stun_until = std::max(foe.stun_until, until);
            strike({});
            break;
        case ArtifactKind::revive:
            restored = restore(st, side, effect.revive * art.power, {.squad = art.squad});
            break;
        case ArtifactKind::shield:
            side.buffs.push_back({BuffKind::reduce, effect.reduce, until});
            break;
        case ArtifactKind::warcry:
            side.buffs.push_back({BuffKind::atk, effect.atk * art.power, until});
            for (BattleHero& hero : side.heroes) hero.rage += effect.rage;
            break;
    }
    // The totals come before the check for tracing, so an untraced battle has them too.
    foe.taken += dealt;
    side.dealt += dealt;
    art.damage += dealt;
    art.heal += restored;
    if (!traced(st)) return;

    const bool heal = restored > 0;
    // The effect's own text stands in when nothing was dealt or restored, as with a shield.
    const std::string what = heal ? text::filled("в строй вернулись %d", math::to_int(restored))
                             : dealt > 0 ? text::filled("урон %s", BattleSim::fmt(dealt))
                                         : effect.text;
    BattleEvent& event =
        add_event(st, key, BattleEventKind::art, "Артефакт", art.name, heal ? restored : dealt, heal,
                  text::filled("Артефакт «%s»: %s", art.name, what));
    if (!heal) event.killed = math::to_int(math::round(killed));
}

}  // namespace

void fire_artifacts(BattleState& st, SideKey key) {
    BattleSide& side = st.side(key);
    for (BattleArtifact& art : side.arts)
        if (fires(st, side, art)) fire(st, key, art);
}

}  // namespace battle
