/*
 * Ties the fighting groups and heroes to figures on the field and works out whom those figures
 * face and reach. assign_units runs first, because living_units, face_enemies and reach_of all go
 * by the unit index it stores in each group. face_enemies then records targets in the battle
 * state, and reach_of reads the acting unit's target from there. Sets of units are bit masks over
 * the indices in st.units, so units must keep their places once assigned.
 */
#include "battle/units.h"

#include "battle/battle_sim.h"

namespace battle {

namespace {

/// The unit that names the squad, else the main unit, else any; -1 when the side has none.
int unit_of(const BattleState& st, SideKey side, int squad) {
    // A squad match returns at once; the two fallbacks are only remembered, since a match may
    // still follow. A main unit is one whose squad list is empty.
    int main = -1, first = -1;
    for (int i = 0; i < static_cast<int>(st.units.size()); ++i) {
        const BattleUnit& unit = st.unit(i);
        if (unit.side != side) continue;
        if (std::find(unit.squads.begin(), unit.squads.end(), squad) != unit.squads.end()) return i;
        if (first < 0) first = i;
        if (main < 0 && unit.squads.empty()) main = i;
    }
    return main < 0 ? first : main;
}

/// The nearest of some units, the first of equals; -1 when none stands within reach.
int nearest(const BattleState& st, Vec2 from, UnitSet among, double reach) {
    int best = -1;
    // Squared distances are compared, which spares a root per unit.
    double best_distance = reach * reach;
    for (int i = 0; i < static_cast<int>(st.units.size()); ++i) {
        if (!(among & set_of(i))) continue;
        const double distance = (st.unit(i).pos - from).length_squared();
        // The second condition lets in a unit exactly at the edge of reach, but only while none is
        // found. After that a unit must be strictly nearer, so the lower index keeps a tie.
        if (distance < best_distance || (best < 0 && distance == best_distance)) {
            best = i;
            best_distance = distance;
        }
    }
    return best;
}

/// Whether a unit stands within 60° of the direction to the target.
bool in_fan(Vec2 from, Vec2 target, Vec2 unit) {
    const Vec2 ahead = target - from, there = unit - from;
    // 0.5 is the cosine of 60°, multiplied out so that nothing is divided by a zero length. With
    // ahead (2, 0) and there (1, 1), 2 >= 1.41 holds; a unit on the very spot gives 0 >= 0 and
    // counts as inside.
    return ahead.dot(there) >= 0.5 * std::sqrt(ahead.length_squared() * there.length_squared());
}

}  // namespace

void add_unit(BattleState& st, BattleUnit unit) {
    if (st.units.size() == MAX_UNITS) return;
    // Keeps two decimals: 1.234 becomes 123.4, then 123, then 1.23.
    unit.pos = (unit.pos * 100).rounded() / 100;
    st.units.push_back(std::move(unit));
}

void assign_units(BattleState& st, SideKey key) {
    if (unit_of(st, key, 0) < 0) add_unit(st, {.id = name_of(key), .side = key});
    BattleSide& side = st.side(key);
    for (BattleGroup& group : side.groups)
        if (group.unit < 0) group.unit = unit_of(st, key, group.squad);
    for (BattleHero& hero : side.heroes)
        if (hero.unit < 0) hero.unit = unit_of(st, key, hero.squad);
}

// Counts may be fractional, so a group of 0.6 no longer counts as living. A group without a unit
// adds no bit, as set_of(-1) is 0.
UnitSet living_units(const BattleState& st, SideKey side) {
    UnitSet living = 0;
    for (const BattleGroup& group : st.side(side).groups)
        if (group.count >= 1) living |= set_of(group.unit);
    return living;
}

void face_enemies(BattleState& st) {
    const std::array living{living_units(st, SideKey::a), living_units(st, SideKey::b)};
    for (int i = 0; i < static_cast<int>(st.units.size()); ++i) {
        BattleUnit& unit = st.unit(i);
        // The target becomes -1 when the other side has no living unit; reach_of checks for that.
        unit.target = nearest(st, unit.pos, living[place_of(other(unit.side))], 1e9);
        double troops = 0;
        for (const BattleGroup& group : st.side(unit.side).groups)
            if (group.unit == i) troops += group.count;
        unit.mass = BattleSim::mass_k(troops);
    }
}

std::optional<Reach> reach_of(const BattleState& st, SideKey side, int unit, const std::optional<Aim>& aim,
                              int max) {
    if (unit < 0 || !aim || aim->shape == AreaShape::single) return std::nullopt;
    const BattleUnit& own = st.unit(unit);
    Reach reach{.shape = aim->shape, .center = own.pos, .r = aim->r};
    // The search radius is widened by the unit's own radius, while reach.r keeps the plain one
    // from the aim.
    const double r = aim->r + BattleSim::UNIT_R;
    max = std::max(1, max);

    // Adds the nearest unit not yet found until max is met or none is near enough. A chain
    // measures from the unit found last, the other shapes from the fixed center.
    const auto fill = [&](UnitList& found, UnitSet among) {
        while (found.size() < max) {
            const bool chained = aim->shape == AreaShape::chain && found.size() > 0;
            const Vec2 from = chained ? st.unit(found.last()).pos : reach.center;
            const int next = nearest(st, from, among & ~found.set(), r);
            if (next < 0) break;
            found.push(next);
        }
    };

    UnitSet enemies = living_units(st, other(side));
    if (aim->shape == AreaShape::circle_self) {
        if (aim->who != AreaSide::ally) fill(reach.enemies, enemies);
        if (aim->who != AreaSide::enemy) {
            const UnitSet allies = living_units(st, side);
            // The acting unit goes first, so with max 1 it is the only ally reached.
            if (allies & set_of(unit)) reach.allies.push(unit);
            fill(reach.allies, allies);
        }
    } else if (own.target >= 0) {
        const Vec2 target = st.unit(own.target).pos;
        // The target is hit whatever its distance, and it uses up one of the max places.
        reach.enemies.push(own.target);
        if (aim->shape == AreaShape::fan) {
            reach.to = target;
            for (int i = 0; i < static_cast<int>(st.units.size()); ++i)
                if (!in_fan(own.pos, target, st.unit(i).pos)) enemies &= ~set_of(i);
        } else {
            reach.center = target;
        }
        fill(reach.enemies, enemies);
    }
    // With a falloff of 0.1 and three enemies each hit is weakened to 1 - 0.1 * 2 = 0.8, but not
    // below the floor from the rules.
    if (aim->falloff > 0 && reach.enemies.size() > 1)
        reach.falloff = std::max(st.rules.falloff_floor, 1 - aim->falloff * (reach.enemies.size() - 1));
    return reach;
}

}  // namespace battle
