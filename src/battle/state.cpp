/*
 * Checks a battle that is read from JSON, and exchanges the sides of one in place. Reading fills
 * the fields first and then looks over the whole state, because the places held by groups, heroes,
 * pulses and units serve as indices later. A refused battle therefore still holds what was read.
 */
#include "battle/state.h"

#include <algorithm>

#include "battle/units.h"

namespace {

bool is_whole(const BattleState& st) {
    constexpr int LONGEST = 3600;  ///< seconds: it is fought to its end at once
    if (st.t < 0 || st.t > LONGEST || st.max_t > LONGEST) return false;
    if (st.units.size() > battle::MAX_UNITS) return false;
    if (st.boss && st.side(SideKey::b).groups.empty()) return false;
    // -1 stands for no unit; std::ssize is signed, so comparing it with a negative place works.
    const auto has_unit = [&](int place) { return place >= -1 && place < std::ssize(st.units); };
    const auto side_is_whole = [&](SideKey key) {
        const BattleSide& side = st.side(key);
        const bool is_boss = key == SideKey::b && st.boss;
        return std::all_of(side.groups.begin(), side.groups.end(),
                           [&](const BattleGroup& group) {
                               // Strikes read the troop type through the key, so only a boss's
                               // group may lack one.
                               return has_unit(group.unit) && (group.key || is_boss);
                           }) &&
               std::all_of(side.heroes.begin(), side.heroes.end(),
                           [&](const BattleHero& hero) { return has_unit(hero.unit); }) &&
               std::all_of(side.pulses.begin(), side.pulses.end(), [&](const SkillPulse& pulse) {
                   return has_unit(pulse.unit) && pulse.hero >= 0 && pulse.hero < std::ssize(side.heroes);
               });
    };
    return side_is_whole(SideKey::a) && side_is_whole(SideKey::b) &&
           std::all_of(st.units.begin(), st.units.end(),
                       [&](const BattleUnit& unit) { return has_unit(unit.target); });
}

}  // namespace

bool BattleState::read_json(json::Reader& in) {
    const char* const start = in.here();
    return json::read_fields(in, *this) &&
           (is_whole(*this) || in.refuse("бой ссылается на то, чего в нём нет", start));
}

// Units keep their places, so their targets stay valid, and pulses move along with the heroes they
// point to.
void mirror(BattleState& st) {
    std::swap(st.sides[0], st.sides[1]);
    for (BattleUnit& unit : st.units) unit.side = other(unit.side);
    if (st.winner) st.winner = other(*st.winner);
    // The else matters: two separate tests would turn retreat_a into retreat_b and back again.
    if (st.why == BattleEnd::retreat_a)
        st.why = BattleEnd::retreat_b;
    else if (st.why == BattleEnd::retreat_b)
        st.why = BattleEnd::retreat_a;
    for (BattleEvent& event : st.log) event.side = other(event.side);
    for (BattleFrame& frame : st.frames) {
        std::swap(frame.troops_a, frame.troops_b);
        std::swap(frame.groups_a, frame.groups_b);
        std::swap(frame.rage_a, frame.rage_b);
        std::swap(frame.extras_a, frame.extras_b);
    }
}
