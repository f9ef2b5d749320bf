#pragma once

#include <limits>
#include <span>

#include "base/random.h"
#include "battle/state.h"

// How the troops of a side strike, are struck, fall and return.
namespace battle {

/// Part of a side: a squad, a unit, or everybody.
struct Pool {
    int squad = -1, unit = -1;

    bool has(const BattleGroup& group) const {
        return (squad < 0 || group.squad == squad) && (unit < 0 || group.unit == unit);
    }
};

double count(const BattleSide& side, Pool pool = {});
/// The same when everybody entered the battle.
double first_count(const BattleSide& side, Pool pool = {});

double sum(const std::vector<Buff>& buffs, BuffKind kind);

/// Whether a side can't act in this second, or that unit of it.
bool stunned(const BattleState& st, const BattleSide& side, int unit = -1);

/// Whether the side is a boss.
inline bool is_boss(const BattleState& st, SideKey side) { return side == SideKey::b && st.boss; }

/// The plain blows of a side in this second.
void strike(BattleState& st, SideKey side, Random& luck, Random& crits);

/// What a squad would deal in this second to the other side, or to one unit of it, by numbers alone.
double nominal_blow(const BattleState& st, SideKey side, int squad, int unit = -1);

/// The measure of a hero's skills: the blow that the whole side has dealt in this second, if that is more.
double skill_blow(const BattleState& st, SideKey side, int squad, int unit);

/// Troop types that a hit prefers: while any of them stand, it lands only on them.
struct Preference {
    std::span<const TroopType> vs;
    double mult = 1;

    bool has(const BattleGroup& group) const {
        return group.key && std::find(vs.begin(), vs.end(), group.key->type) != vs.end();
    }
};

/// Spreads points over a side, or over one unit of it, as damage by skills. Answers what landed.
double hit(BattleSide& side, double points, int unit = -1, Preference preference = {});

/// Returns fallen troops to the ranks, up to a share of those who entered the battle.
double restore(const BattleState& st, BattleSide& side, double share, Pool pool);

/// Takes from a side the troops that the blows and skills of this second have felled.
void take_losses(BattleState& st, SideKey side);

}  // namespace battle
